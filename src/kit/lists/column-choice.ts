import { computed, reactive, ref } from 'vue'
import type { ChoiceKey } from './choice-key'
import type { Column } from './record-rows'
import { ACTIONS } from './table-columns'

export interface ColumnChoice<Row> {
  /** All columns of the list. */
  readonly columns: readonly Column<Row>[]
  /** The columns that the user wants to see, in the order of the list. */
  readonly shown: readonly Column<Row>[]
  /** Shows these columns from now on, and saves the choice. */
  keep(values: readonly string[]): void
  /** Applies a choice that was saved in the meantime, because several lists can share one. */
  recall(): void
}

/**
 * Returns the columns that the user has chosen for a list. Without a readable choice in the browser's
 * storage, these are all columns.
 */
export function useColumnChoice<Row>(
  key: ChoiceKey,
  columns: readonly Column<Row>[],
  /** The name under which the column of the row buttons is saved. */
  actions = 'action',
): ColumnChoice<Row> {
  const nameOf = ({ value }: Column<Row>) => (value === ACTIONS ? actions : value)

  function stored(): Set<unknown> {
    try {
      const entries: unknown = JSON.parse(localStorage.getItem(key) ?? '[]')
      return new Set(Array.isArray(entries) ? entries.map((entry) => entry?.value) : [])
    } catch {
      return new Set()
    }
  }
  const names = ref(stored())

  /** Also finds the row buttons under "action", the name under which some lists used to save them. */
  const isKept = (column: Column<Row>) =>
    names.value.has(nameOf(column)) || (column.value === ACTIONS && names.value.has('action'))

  return reactive({
    columns,
    shown: computed(() => (names.value.size ? columns.filter(isKept) : columns)),
    keep(values: readonly string[]) {
      const chosen = columns.filter(({ value }) => values.includes(value))
      const entries = chosen.map((column) => ({ text: column.text, value: nameOf(column) }))
      localStorage.setItem(key, JSON.stringify(entries))
      names.value = stored()
    },
    recall: () => void (names.value = stored()),
  }) as ColumnChoice<Row>
}
