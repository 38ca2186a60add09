import { isOpen, type GridColumn } from './grid-columns'
import type { GridLine } from './grid-lines'

export interface Cell<Row, Part> {
  line: GridLine<Row, Part>
  column: GridColumn<Row, Part>
}

const STEPS: Record<string, [down: number, right: number]> = {
  Enter: [1, 0],
  ArrowDown: [1, 0],
  ArrowUp: [-1, 0],
  ArrowLeft: [0, -1],
  ArrowRight: [0, 1],
}

/**
 * Returns the cell that a key leads to. Enter goes down the column and on to the next one, or through the
 * fields of each card. Left and right only leave a cell if its text is selected or the cursor is at its edge.
 */
export function nextCell<Row, Part>(
  event: KeyboardEvent,
  { line, column }: Cell<Row, Part>,
  lines: readonly GridLine<Row, Part>[],
  columns: readonly GridColumn<Row, Part>[],
  /** Whether each line is shown as a card. */
  isInCards: () => boolean,
): Cell<Row, Part> | null {
  const field = event.target
  const [down, right] = STEPS[event.key] ?? [0, 0]
  if (!(down || right) || event.defaultPrevented || !(field instanceof HTMLInputElement)) return null
  // Pick lists and date fields need the arrow keys themselves, and Enter while they are open.
  const isPlain = !field.closest('.v-input')
  if (!isPlain && (event.key !== 'Enter' || field.getAttribute('aria-expanded') === 'true')) return null
  if (right && !leavesText(field, right)) return null

  const at = columns.indexOf(column)
  if (right) {
    const aside = right > 0 ? columns.slice(at + 1) : columns.slice(0, at).reverse()
    const next = aside.find((other) => isOpen(other, line))
    return next ? { line, column: next } : null
  }
  const below = event.key === 'Enter' && event.shiftKey ? -1 : down
  if (event.key === 'Enter' && isInCards()) return nextInCards({ line, column }, lines, columns, below)
  const others = below > 0 ? lines.slice(line.place + 1) : lines.slice(0, line.place).reverse()
  const next = others.find((other) => isOpen(column, other))
  if (next) return { line: next, column }
  if (event.key !== 'Enter' || below < 0) return null
  for (const other of columns.slice(at + 1)) {
    const first = lines.find((one) => isOpen(other, one))
    if (first) return { line: first, column: other }
  }
  return null
}

function nextInCards<Row, Part>(
  { line, column }: Cell<Row, Part>,
  lines: readonly GridLine<Row, Part>[],
  columns: readonly GridColumn<Row, Part>[],
  step: number,
): Cell<Row, Part> | null {
  const cards = step > 0 ? lines.slice(line.place) : lines.slice(0, line.place + 1).reverse()
  const fields = step > 0 ? columns : columns.toReversed()
  for (const card of cards) {
    const rest = card === line ? fields.slice(fields.indexOf(column) + 1) : fields
    const next = rest.find((other) => isOpen(other, card))
    if (next) return { line: card, column: next }
  }
  return null
}

function leavesText({ value, selectionStart: start, selectionEnd: end }: HTMLInputElement, step: number) {
  if (start === 0 && end === value.length) return true
  return start === end && start === (step > 0 ? value.length : 0)
}
