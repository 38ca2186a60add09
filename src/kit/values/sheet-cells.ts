import { dayjs } from './dates'
import { readNumber } from './numbers'

/** What a cell can hold; a workbook with longer ones does not open. */
const LONGEST_TEXT = 32_767
/** Of a number with more digits a workbook forgets the last ones. */
const MOST_DIGITS = 15

const DAYS = ['DD-MM-YYYY', 'YYYY-MM-DD']
const DATE_FORMS = ['', ' HH:mm', ' HH:mm:ss'].flatMap((clock) => DAYS.map((day) => day + clock))

/** Workbooks know no time zone: the library writes a date's clock time as UTC. */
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

/** A value as a cell of a workbook. Dates and figures given as text read as before, and can be sorted and added up. */
export function sheetCell(value: unknown, isFigure = false) {
  if (value === null || value === undefined || value === '') return null
  if (typeof value === 'number' && Number.isFinite(value)) return { value, type: Number }
  if (typeof value === 'boolean') return { value, type: Boolean }
  if (value instanceof Date) {
    const timed = value.getHours() + value.getMinutes() > 0
    return { value: toSheet(value), type: Date, format: timed ? 'dd-mm-yyyy hh:mm' : 'dd-mm-yyyy' }
  }
  const text = String(value)
  // A cell said to be text stays text: "=1+1" is never worked out.
  return dateCell(text) ?? (isFigure ? figureCell(text) : null) ?? textCell(text)
}

const textCell = (text: string) => ({ value: text.slice(0, LONGEST_TEXT), type: String })

function dateCell(text: string) {
  if (!/^\d+-\d\d-\d[\d :]+$/.test(text)) return null
  const form = DATE_FORMS.find((one) => one.length === text.length && dayjs(text, one, true).isValid())
  const date = form && dayjs(text, form, true)
  // Workbooks begin with the year 1900.
  return date && date.year() >= 1900
    ? { value: toSheet(date.toDate()), type: Date, format: form.toLowerCase() }
    : null
}

function figureCell(text: string) {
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
