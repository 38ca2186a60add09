import { computed, type Ref } from 'vue'
import { isSecondClick } from '../hands/second-clicks'
import type { TableProps } from './table-props'

interface TickedRows<Row> {
  idOf(row: Row): string
  /** The rows that match the search. `inView` returns those of the page. */
  found(): readonly Row[]
  inView(): readonly Row[]
}

/** Returns the selection of a list. Rows that are not in view stay selected. */
export function useTicks<Row extends object>(
  ticked: Ref<Row[]>,
  table: Pick<TableProps<Row>, 'selectable' | 'selectsAll' | 'ticksByRow' | 'endless'>,
  { idOf, found, inView }: TickedRows<Row>,
) {
  const isTickable = (row: Row) => typeof table.selectable !== 'function' || table.selectable(row)

  /** Returns the rows that the checkbox in the table header selects. */
  function offered() {
    const { selectsAll, endless } = table
    if (!selectsAll) return (endless ? found() : inView()).filter(isTickable)
    return found().filter(typeof selectsAll === 'function' ? selectsAll : isTickable)
  }

  /** Whether the checkbox in the table header clears the whole selection if there is one. */
  const clears = () => Boolean(table.selectsAll) && table.selectsAll !== 'found'

  const ids = computed(() => new Set(ticked.value.map(idOf)))
  const isTicked = (row: Row) => ids.value.has(idOf(row))

  const head = computed(() => {
    const rows = offered()
    const here = ids.value.size ? rows.filter(isTicked).length : 0
    const isAll = here > 0 && here === rows.length
    return {
      all: isAll,
      some: !isAll && (here > 0 || (clears() && ids.value.size > 0)),
      none: rows.length === 0,
    }
  })

  function tick(rows: readonly Row[], on: boolean) {
    const changed = new Set(rows.map(idOf))
    const others = ticked.value.filter((row) => !changed.has(idOf(row)))
    ticked.value = on ? [...others, ...rows] : others
  }

  function tickAll(box: HTMLInputElement) {
    if (!clears() || ids.value.size === 0) return tick(offered(), box.checked)
    box.checked = false
    ticked.value = []
  }

  /** Selects a row by a click on it, unless the click was on a button, link or checkbox in the row. */
  function tickByRow(row: Row, event: MouseEvent) {
    const isControl = (event.target as Element).closest('a, button, input, label')
    if (!table.ticksByRow || !isTickable(row) || isControl || isSecondClick(event)) return
    tick([row], !isTicked(row))
  }

  return { isTickable, isTicked, head, tick, tickAll, tickByRow }
}
