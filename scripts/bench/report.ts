/*
 * Turns the figures of a measurement, or the error that ended it, into text. Both results start
 * with the headline from `headOf` and end with a line break, so that they can follow one another.
 */
import { stripVTControlCharacters } from 'node:util'
import type { Figures, Measurement } from './measurement'

/** Returns the results as text, with the growth from few records to many. Marks those above their limit. */
export function report(name: string, measurement: Measurement, measured: Figures[]): string {
  // A missing limit becomes infinite, so no figure can exceed it.
  const { aim = Infinity, most = {} } = measurement
  // With a single size, `many` is the same as `few`, and only `most` can matter.
  const [few, many = few] = measured as [Figures, Figures?]
  const lines = Object.keys(few).map((figure) => {
    const isTime = !figure.startsWith('kB')
    const [first, last, limit] = [few[figure]!, many![figure]!, most[figure] ?? Infinity]
    const values = measured.map(
      (figures) => `${figures[figure]!.toFixed(0).padStart(8)} ${isTime ? 'ms' : 'kB'}`,
    )
    const growth = measured.length > 1 ? `${(last / first).toFixed(1).padStart(8)} times` : ''
    // With an aim of 3 and 40 ms for few records, 130 ms is marked because it exceeds 120.
    // Kilobytes are compared with `most` only.
    const isTooMuch = last > limit || (isTime && last > aim * first)
    return `  ${figure.padEnd(36)}${values.join('')}${growth}${isTooMuch ? '   above the aim' : ''}`
  })
  return [headOf(name, measurement), ...lines, ''].join('\n')
}

export function failure(name: string, measurement: Measurement, { message }: Error): string {
  // Removes colour codes and the lines of a stack trace, which leaves the message itself.
  const lines = stripVTControlCharacters(message)
    .split('\n')
    .filter((line) => !/^\s+at /.test(line))
  return [headOf(name, measurement), ...lines.map((line) => `  ${line}`), ''].join('\n')
}

function headOf(name: string, { title, sizes, aim, most = {} }: Measurement) {
  const limits = Object.entries(most).map(([figure, limit]) => `${figure} at most ${limit}`)
  // Stays empty without any limit, and the headline then omits the brackets.
  const aims = [...(aim ? [`at most ${aim} times as long`] : []), ...limits].join(', ')
  return `${name}: ${title}${sizes ? `, ${sizes.join(' and ')}` : ''}${aims && ` (${aims})`}`
}
