import { expect, it } from 'vitest'
import { replaceSet } from './replace-set'

/** A stored set whose inserts fail as often as told. */
function storedSet(lines: string[], failures: number) {
  const stored = { lines }
  const remove = async () => void (stored.lines = [])
  const insert = async (added: readonly string[]) => {
    if (failures-- > 0) throw new Error('Refused')
    stored.lines.push(...added)
  }
  return { stored, remove, insert }
}

it('puts the former lines back when the new ones cannot be stored, and says so', async () => {
  const { stored, remove, insert } = storedSet(['old'], 1)
  await expect(replaceSet(['old'], ['new'], remove, insert)).rejects.toThrow('Refused')
  expect(stored.lines).toEqual(['old'])
  await replaceSet(['old'], ['new'], remove, insert)
  expect(stored.lines).toEqual(['new'])
})

it('leaves no lines beside the former ones that were stored without an answer', async () => {
  const { stored, remove, insert } = storedSet(['old'], 0)
  let isLost = true
  const silent = async (lines: readonly string[]) => {
    await insert(lines)
    if (isLost) throw ((isLost = false), new Error('Lost'))
  }
  await expect(replaceSet(['old'], ['new'], remove, silent)).rejects.toThrow('Lost')
  expect(stored.lines).toEqual(['old'])
})

it('inserts nothing when the old set cannot be removed', async () => {
  const { stored, insert } = storedSet(['old'], 0)
  const refused = () => Promise.reject(new Error('Refused'))
  await expect(replaceSet(['old'], ['new'], refused, insert)).rejects.toThrow()
  expect(stored.lines).toEqual(['old'])
})
