import { computed, ref } from 'vue'
import type { ChoiceKey } from './choice-key'
import type { Column } from './record-rows'
import { ACTIONS } from './table-columns'

/** The columns that the user wants to see, in the order of the list. Nothing stored, or nothing legible, means all. */
export function useColumnChoice<Row>(
  key: ChoiceKey,
  columns: readonly Column<Row>[],
  /** How a stored choice calls the column of the row buttons. */
  actions = 'action',
) {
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
  const shown = computed(() =>
    names.value.size ? columns.filter((column) => names.value.has(nameOf(column))) : columns,
  )

  /** Shows these columns, here and from now on. */
  function keep(chosen: readonly Column<Row>[]) {
    const entries = chosen.map((column) => ({ text: column.text, value: nameOf(column) }))
    localStorage.setItem(key, JSON.stringify(entries))
    names.value = new Set(entries.map(({ value }) => value))
  }

  return { columns, shown, keep }
}

export type ColumnChoice<Row> = ReturnType<typeof useColumnChoice<Row>>
