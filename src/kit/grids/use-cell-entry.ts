import { nextTick, watch, type Ref } from 'vue'
import { FIELD } from '../forms/first-field'
import { plainText } from '../hands/pasted-text'
import { global_push_toast } from '../messages/toast'
import { fillFrom, misfits, sheetCells } from './from-sheet'
import { isOpen, pastedText, readCell, writeCell, type CopyReach, type GridColumn } from './grid-columns'
import type { GridLine } from './grid-lines'
import { nextCell, type Cell } from './next-cell'

/** Matches a single copied cell. Some spreadsheets end it with a line break. */
const ONE_CELL = /^[^\t\n]*\n?$/

interface Grid<Row extends object, Part extends object> {
  lines: Readonly<Ref<readonly GridLine<Row, Part>[]>>
  columns: Readonly<Ref<readonly GridColumn<Row, Part>[]>>
  scroller: Readonly<Ref<HTMLElement | null>>
  /** Scrolls to a line that may not have been drawn yet. */
  show(place: number): Promise<unknown>
  pastesDown?: (count: number, row: Row) => boolean
  openNextPage?: () => boolean
  /** Called when these fields of these lines have been edited. */
  changed(lines: readonly GridLine<Row, Part>[], fields: ReadonlySet<string>): void
}

/** Handles typing, copying, pasting and the keyboard in the cells of a grid. */
export function useCellEntry<Row extends object, Part extends object>(grid: Grid<Row, Part>) {
  type Line = GridLine<Row, Part>
  type Column = GridColumn<Row, Part>
  const { lines, columns, scroller } = grid

  /** Whether the user has typed something since this page was opened. */
  let hasTyped = false
  watch(
    () => lines.value[0]?.row,
    () => (hasTyped = false),
  )
  function changed(edited: readonly Line[], fields: ReadonlySet<string>) {
    hasTyped = true
    grid.changed(edited, fields)
  }

  function enter(column: Column, line: Line, value: unknown) {
    writeCell(column, line, value)
    changed([line], new Set([column.value]))
  }

  function copy(column: Column, from: Line, reach: CopyReach) {
    const place = columns.value.indexOf(column)
    const targets: Cell<Row, Part>[] =
      reach === 'right'
        ? columns.value.slice(place + 1).map((other) => ({ column: other, line: from }))
        : lines.value.slice(reach === 'all' ? 0 : from.place + 1).map((line) => ({ column, line }))
    const open = targets.filter(
      (cell) => cell.column.entry === column.entry && isOpen(cell.column, cell.line),
    )
    const value = readCell(column, from)
    for (const cell of open) writeCell(cell.column, cell.line, value)
    changed([...new Set(open.map(({ line }) => line))], new Set(open.map((cell) => cell.column.value)))
  }

  /** Returns the editable cell that contains an element, or null. */
  function cellOf(target: EventTarget | null): Cell<Row, Part> | null {
    const element = (target as HTMLElement).closest<HTMLElement>('[data-column]')
    const line = lines.value[Number(element?.parentElement!.dataset.line)]
    const column = columns.value.find(({ value }) => value === element?.dataset.column)
    return line && column && isOpen(column, line) ? { line, column } : null
  }

  /**
   * Focuses a cell. With `isNear`, scrolls no further than needed, except in cards. There, the browser centres a
   * field that was out of view, which leaves room for the buttons below.
   */
  async function focus({ line, column }: Cell<Row, Part>, isNear = false) {
    const find = () =>
      scroller.value?.querySelector<HTMLInputElement>(
        `[data-line="${line.place}"] > [data-column="${CSS.escape(column.value)}"] ${FIELD}`,
      )
    if (!find()) await grid.show(line.place)
    const preventScroll = isNear && !isInCards()
    find()?.focus({ preventScroll })
    find()?.select()
    if (preventScroll) find()?.scrollIntoView({ block: 'nearest' })
  }

  /** Whether lines are shown as cards, which have no headings above them. */
  const isInCards = () => getComputedStyle(scroller.value!.querySelector('thead')!).display === 'none'

  /**
   * Returns the cell that Tab leads to, or null if the browser should handle it: in the same line, in an
   * adjacent one, or after the last field. Otherwise, it would stop at a button or miss lines not drawn yet.
   */
  function nextByTab({ shiftKey }: KeyboardEvent, from: Element, { line }: Cell<Row, Part>) {
    const row = from.closest('[data-line]')!
    if ([...row.querySelectorAll(FIELD)].at(shiftKey ? 0 : -1) !== from) return null
    const beside = shiftKey ? row.previousElementSibling : row.nextElementSibling
    const others = shiftKey ? lines.value.slice(0, line.place).reverse() : lines.value.slice(line.place + 1)
    const inOrder = shiftKey ? columns.value.toReversed() : columns.value
    for (const other of others) {
      const column = inOrder.find((one) => isOpen(one, other))
      if (!column) continue
      return (beside as HTMLElement | null)?.dataset.line === String(other.place)
        ? null
        : { line: other, column }
    }
    return null
  }

  /** Returns the first cell that can be edited, from this line on. */
  function firstFrom(place: number, among = columns.value): Cell<Row, Part> | undefined {
    for (const line of lines.value.slice(place)) {
      const column = among.find((one) => isOpen(one, line))
      if (column) return { line, column }
    }
    return undefined
  }

  /** Whether Tab would leave the last field of a page, and the user is typing page after page. */
  function endsPage({ key, shiftKey }: KeyboardEvent, field: Element, { line }: Cell<Row, Part>) {
    if (key !== 'Tab' || shiftKey || !hasTyped || firstFrom(line.place + 1)) return false
    return [...field.closest('[data-line]')!.querySelectorAll(FIELD)].at(-1) === field
  }

  async function move(event: KeyboardEvent) {
    const { key, shiftKey, defaultPrevented } = event
    // If F2 has led to a button, Tab has already returned the focus to its field.
    const field = key === 'Tab' ? document.activeElement! : (event.target as Element)
    const from = cellOf(field)
    const next =
      from &&
      (key === 'Tab'
        ? nextByTab(event, field, from)
        : nextCell(event, from, lines.value, columns.value, isInCards))
    const isInput = field instanceof HTMLInputElement
    const isEnter = key === 'Enter' && isInput
    // In the last cell, Enter would submit the form around the grid.
    if (next || isEnter) event.preventDefault()
    // Pick lists and date fields open with this key.
    const isDown = key === 'ArrowDown' && isInput && !field.closest('.v-input')
    const goesDown = ((isEnter && !shiftKey) || isDown) && !defaultPrevented
    const leavesColumn = goesDown && next?.column !== from?.column && !isInCards()
    if (from && (leavesColumn || endsPage(event, field, from)) && grid.openNextPage?.()) {
      event.preventDefault()
      await nextTick()
      const first = firstFrom(0, leavesColumn ? [from.column] : undefined)
      if (first) void focus(first)
    } else if (next) void focus(next)
  }

  /** Whether copied cells have a value beyond the last column that can be edited. */
  function isTooWide(copied: readonly string[][], from: Column) {
    const width = columns.value.slice(columns.value.indexOf(from)).filter(({ entry }) => entry).length
    return copied.some((texts) => texts.slice(width).some((text) => text.trim()))
  }

  /**
   * Pastes copied cells into the grid, from the focused cell on. A single value is left to the browser,
   * unless its column converts pasted text. Returns whether the paste was handled here.
   */
  function paste(event: ClipboardEvent) {
    const from = cellOf(event.target)
    const text = plainText(event.clipboardData?.getData('text/plain') ?? '')
    if (!from) return false
    const converted = pastedText(from.column, text)
    if (!/[\t\n]/.test(text) && converted === text) return false
    event.preventDefault()
    if (converted !== text && ONE_CELL.test(text)) {
      ;(event.target as HTMLInputElement).select()
      // Unlike a new value, inserted text can be undone.
      return document.execCommand('insertText', false, converted)
    }
    const copied = sheetCells(text)
    const [first, ...others] = copied
    if (grid.pastesDown && others.length && isTooWide(copied, from.column)) {
      global_push_toast('warning', 'Copy one row at a time')
      return true
    }
    const isTurned = !others.length && grid.pastesDown?.(first!.length, from.line.row)
    const sheet = isTurned ? first!.map((value) => [value]) : copied
    const filling = fillFrom(sheet, lines.value, columns.value, from)
    changed(filling.changed, filling.fields)
    const left = misfits(filling)
    if (left) global_push_toast('warning', left)
    return true
  }

  return { enter, copy, focus, move, paste }
}
