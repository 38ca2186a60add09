import { nextTick, onBeforeUnmount, watch, type Ref } from 'vue'
import { FIELD, focusFirstField } from '../forms/first-field'

/** Functions that return what gets the focus once a row, or an element in it, has been removed. */
const heirs = new WeakMap<Element, () => HTMLElement | null>()

function heirOf(gone: Element | null | undefined): HTMLElement | null {
  for (let element = gone; element; element = element.parentElement) {
    const heir = heirs.get(element)
    if (heir) return heir()
  }
  return null
}

/**
 * If an element was removed from a list, focuses the row now in its place, or the header of an empty list.
 */
export function focusNextRow(gone: Element | null | undefined): void {
  if (!gone || gone.isConnected) return
  focusRow(heirOf(gone))
}

/** Focuses a row as a whole. Tab then leads to its first field or button. */
export function focusRow(row: HTMLElement | null | undefined): void {
  if (!row) return
  row.tabIndex = -1
  row.focus()
}

/**
 * Keeps the focus in the list when an action removes a row. If a dialog is still open, this happens when the
 * dialog closes.
 */
export function useRowFocus(
  { rows, head }: Record<'rows' | 'head', Readonly<Ref<HTMLElement | null>>>,
  lines: Readonly<Ref<unknown>>,
): void {
  let last: Element | null = null

  function remember({ target }: FocusEvent) {
    last = rows.value?.contains(target as Element) ? (target as Element) : null
    const all = [...(rows.value?.children ?? [])]
    const place = all.findIndex((row) => row.contains(last))
    if (!last || place < 0) return
    const heir = () => {
      const left = rows.value?.children ?? []
      return (left[Math.min(place, left.length - 1)] as HTMLElement | undefined) ?? head.value
    }
    heirs.set(all[place]!, heir)
    // A button may disappear before its row does.
    heirs.set(last, heir)
  }
  /** Whether an element is in a dialog over the list. The list may be in a dialog itself. */
  const isOver = (element: Element) => element.closest('.v-overlay')?.contains(rows.value) === false
  const follow = (event: FocusEvent) => isOver(event.target as Element) || remember(event)
  document.addEventListener('focusin', follow)
  onBeforeUnmount(() => document.removeEventListener('focusin', follow))

  watch(
    lines,
    () => {
      const { activeElement } = document
      if (!activeElement || activeElement === document.body) focusNextRow(last)
    },
    { flush: 'post' },
  )
}

/**
 * Returns a function that adds a row, and then leads to its first field, even if the new row is on another page.
 */
export function newRowEntry(list: {
  rows: Readonly<Ref<HTMLElement | null>>
  /** Returns the rows of all pages. */
  found: () => readonly unknown[]
  /** Opens the page with this row, and returns the place of the row on it. */
  openAt: (place: number) => Promise<number>
}) {
  return async (add: () => unknown) => {
    const before = new Set(list.found())
    add()
    await nextTick()
    const added = list.found().findIndex((row) => !before.has(row))
    if (added < 0) return
    const place = await list.openAt(added)
    await nextTick()
    const row = list.rows.value?.querySelectorAll(':scope > tr:not(.group, .more)')[place]
    focusFirstField(row)
  }
}

/** Keeps Enter in a field from submitting the form, because more rows or fields may follow. */
export function blockEnter(event: KeyboardEvent): void {
  if (event.target instanceof HTMLInputElement) event.preventDefault()
}

const isOneChoice = (field: HTMLInputElement, other: HTMLInputElement) =>
  field.type === 'radio' && other.type === 'radio' && field.name === other.name

/**
 * Makes Enter in a list of rows go to the next field, and after the last one to the button that adds a row.
 * Pick lists and calendars keep their own Enter, and text areas their new lines.
 */
export function goToNextField(event: KeyboardEvent): void {
  const { target: field, defaultPrevented } = event
  blockEnter(event)
  if (!(field instanceof HTMLInputElement) || defaultPrevented) return
  const rows = field.closest('[data-buttons="line"]')!.parentElement!
  const fields = [...rows.querySelectorAll<HTMLInputElement>(FIELD)]
  // `fields` does not contain the current field if that is read-only.
  const follows = (other: Element) =>
    Boolean(field.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING)
  const next = fields.find((other) => follows(other) && !isOneChoice(field, other))
  if (!next) [...rows.querySelectorAll<HTMLElement>('[data-lines="add"]')].at(-1)?.focus()
  next?.focus()
  next?.select()
}
