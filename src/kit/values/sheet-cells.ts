import { dayjs } from './dates'
import { readNumber } from './numbers'
import { WIDEST } from './sheet-widths'

/** The longest text that a cell can hold. A workbook with a longer one does not open. */
const LONGEST_TEXT = 32_767
/** Workbooks lose the last digits of longer numbers. */
const MOST_DIGITS = 15
/** The height of a line, in points. */
const LINE_HEIGHT = 15
/** The most lines of a text that its row shows. */
const MOST_LINES = 5

const DAYS = ['DD-MM-YYYY', 'YYYY-MM-DD']
const DATE_FORMS = ['', ' HH:mm', ' HH:mm:ss'].flatMap((clock) => DAYS.map((day) => day + clock))

/** Workbooks have no time zone, and the library writes UTC. So this passes the local clock time as UTC. */
const toSheet = (date: Date) =>
  new Date(
    Date.UTC(
      date.getFullYear(),
      date.getMonth(),
      date.getDate(),
      date.getHours(),
      date.getMinutes(),
      date.getSeconds(),
    ),
  )

/**
 * Converts a value to a cell of a workbook. Text that contains a date becomes a real date. With `isFigure`,
 * text that contains a number becomes a real number. Both look the same as before, but can be sorted and
 * added up.
 */
export function sheetCell(value: unknown, isFigure = false) {
  if (value === null || value === undefined || value === '') return null
  if (typeof value === 'number' && Number.isFinite(value)) return { value, type: Number }
  if (typeof value === 'boolean') return { value, type: Boolean }
  if (value instanceof Date) {
    const timed = value.getHours() + value.getMinutes() > 0
    return { value: toSheet(value), type: Date, format: timed ? 'dd-mm-yyyy hh:mm' : 'dd-mm-yyyy' }
  }
  const text = String(value)
  // Cells with the type text are never calculated, not even "=1+1".
  return dateCell(text) ?? durationCell(text) ?? (isFigure ? figureCell(text) : null) ?? textCell(text)
}

function textCell(text: string) {
  const cell = { value: text.slice(0, LONGEST_TEXT), type: String }
  if (!text.includes('\n')) return cell
  const lines = text
    .trimEnd()
    .split('\n')
    .reduce((sum, line) => sum + Math.max(Math.ceil(line.length / WIDEST), 1), 0)
  // Without `wrap`, some programs only show the last line.
  return { ...cell, wrap: true, height: Math.min(lines, MOST_LINES) * LINE_HEIGHT }
}

function dateCell(text: string) {
  if (!/^\d+-\d\d-\d[\d :]+$/.test(text)) return null
  const form = DATE_FORMS.find((one) => one.length === text.length && dayjs(text, one, true).isValid())
  const date = form && dayjs(text, form, true)
  // Workbooks have no dates before 1900.
  return date && date.year() >= 1900
    ? { value: toSheet(date.toDate()), type: Date, format: form.toLowerCase() }
    : null
}

/** Returns a duration such as "98:15:00" as a part of a day, so that a workbook can add up several. */
function durationCell(text: string) {
  const [, ...parts] = /^(\d+):([0-5]\d):([0-5]\d)$/.exec(text) ?? []
  if (!parts.length) return null
  const [hours, minutes, seconds] = parts.map(Number) as [number, number, number]
  return { value: (hours * 3600 + minutes * 60 + seconds) / 86_400, type: Number, format: '[hh]:mm:ss' }
}

function figureCell(text: string) {
  // A real number would lose its currency or its brackets.
  if (/[^\d\s.,%-]/.test(text)) return null
  const [, written = '', percent = ''] = /^(.*?)( ?%)?$/.exec(text) ?? []
  const value = readNumber(written)
  const [whole = '', decimals] = written.trim().split('.')
  const isCode = /^-?0\d/.test(whole) || written.replace(/\D/g, '').length > MOST_DIGITS
  if (value === null || Number.isNaN(value) || isCode) return null
  const format = [
    whole.includes(',') ? '#,##0' : '0',
    decimals ? `.${'0'.repeat(decimals.length)}` : '',
    percent && `"${percent}"`,
  ]
  return { value, type: Number, format: format.join('') }
}
