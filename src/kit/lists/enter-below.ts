import { FIELD } from '../forms/first-field'

const TYPED = `${FIELD}:not([type="checkbox"], [type="radio"])`

/** Whether the arrow keys open a pick list or a calendar. */
const opens = (field: Element) => field.matches('[role="combobox"]') || field.closest('[data-opens]') !== null

const typedFields = (rows: Element) =>
  [...rows.querySelectorAll<HTMLInputElement>(TYPED)].filter((field) => !field.closest('.more'))

const columnOf = (field: Element) => field.closest('td')!.cellIndex

export function enterField(field: HTMLInputElement | undefined): void {
  field?.focus()
  field?.select()
}

/** Returns the first field in a column of the rows. */
export const firstInColumn = (rows: Element, column: number) =>
  typedFields(rows).find((field) => columnOf(field) === column)

export const firstField = (rows: Element) => typedFields(rows)[0]

/**
 * Matches what Tab must not skip at the end of a page, such as "SAVE". It may skip the buttons that add or remove a
 * line. `tab-stops.ts` has already taken out the other small buttons.
 */
const STOP = ':is(a, button, input):not(:disabled, [tabindex="-1"], [data-lines])'

/** Whether Tab was pressed in the last field of the rows, and nothing follows there that it must not skip. */
export function leavesRows({ key, shiftKey }: KeyboardEvent, rows: Element): boolean {
  const last = typedFields(rows).at(-1)
  if (key !== 'Tab' || shiftKey || !last || document.activeElement !== last) return false
  const stops = [...last.closest('tr')!.querySelectorAll(STOP)]
  return !stops.some((stop) => last.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING)
}

/**
 * Makes Enter and the arrow keys move to the field below or above, or to the next one if rows are shown as
 * cards. Never submits the form around the list, because more rows may follow. Returns the index of the
 * column if the user has moved past its last field, otherwise null.
 */
export function moveInColumn(event: KeyboardEvent): number | null {
  const field = event.target as HTMLInputElement
  const isEnter = event.key === 'Enter'
  const isUp = event.key === 'ArrowUp'
  if (!isEnter && !isUp && event.key !== 'ArrowDown') return null
  const cell = field.closest('td')
  // Pick lists and calendars handle the key themselves. Opened rows may contain forms.
  if (event.defaultPrevented || !cell || cell.closest('.more') || !field.matches('input')) return null
  if (!isEnter && (!field.matches(TYPED) || opens(field))) return null
  event.preventDefault()
  if (!field.matches(TYPED)) return null
  const isCard = getComputedStyle(cell.parentElement!).display === 'flex'
  const fields = typedFields(event.currentTarget as Element)
  const place = fields.indexOf(field)
  const others = isUp ? fields.slice(0, place).reverse() : fields.slice(place + 1)
  const isInColumn = (other: HTMLInputElement) =>
    columnOf(other) === cell.cellIndex && other.closest('tr') !== cell.parentElement
  const next = others.find((other) => isCard || isInColumn(other))
  enterField(next)
  return next || isUp ? null : cell.cellIndex
}
