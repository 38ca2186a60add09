import { computed } from 'vue'
import { cellText, SERIAL, type Column } from './record-rows'

/** The column of the row buttons. */
export const ACTIONS = 'actions'

interface Table<Row> {
  columns: readonly Column<Row>[]
  numbered?: boolean
}

/** The columns of a table in their order, and how each is drawn. */
export function useTableColumns<Row extends object>(
  table: Table<Row>,
  { hasButtons, isPaged }: { hasButtons: () => boolean; isPaged: () => boolean },
) {
  /** Those that show what a record holds. */
  const data = computed(() => table.columns.filter(({ value }) => value !== ACTIONS))
  const shown = computed<readonly Column<Row>[]>(() =>
    hasButtons() && data.value.length === table.columns.length
      ? [...table.columns, { text: 'Action', value: ACTIONS, align: 'end' }]
      : table.columns,
  )
  const headings = computed<readonly Column<Row>[]>(() =>
    table.numbered ? [{ text: 'S.No', value: SERIAL, sortable: !isPaged() }, ...shown.value] : shown.value,
  )

  /** Heads the card of a record on a phone. A number would say nothing there without its heading. */
  const lead = computed(
    () =>
      data.value.find((column) => column.lead) ??
      data.value.find(({ value, align }) => value !== SERIAL && align !== 'end'),
  )

  return {
    data,
    shown,
    headings,
    nameOf: (row: Row) => (lead.value ? cellText(lead.value, row) : ''),
    isSortable: ({ value, sortable }: Column<Row>) => value !== ACTIONS && sortable !== false,
    classesOf: ({ value, align, stays }: Column<Row>) => [
      align,
      { stays: stays || value === ACTIONS, actions: value === ACTIONS, number: value === SERIAL },
      { lead: value === lead.value?.value },
    ],
    /** A width in pixels holds also where the list is too wide and scrolls. */
    widthOf: ({ width }: Column<Row>) =>
      typeof width === 'number' ? { width: `${width}px`, minWidth: `${width}px` } : { width },
  }
}
