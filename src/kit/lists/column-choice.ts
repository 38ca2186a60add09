import { computed, reactive, ref } from 'vue'
import type { ChoiceKey } from './choice-key'
import type { Column } from './record-rows'
import { ACTIONS } from './table-columns'

export interface ColumnChoice<Row> {
  /** All columns of the list. */
  readonly columns: readonly Column<Row>[]
  /** Those that the user wants to see, in the order of the list. */
  readonly shown: readonly Column<Row>[]
  /** Shows the columns of these values, now and from now on. */
  keep(values: readonly string[]): void
  /** Follows what has been kept meanwhile: several lists can share a choice. */
  recall(): void
}

/** The choice of a list's columns that the browser keeps. Nothing stored, or nothing legible, means all. */
export function useColumnChoice<Row>(
  key: ChoiceKey,
  columns: readonly Column<Row>[],
  /** How a stored choice calls the column of the row buttons. */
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

  /** Some lists have called that column otherwise before. */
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
