import { computed } from 'vue'
import { cellText, SERIAL, type Column } from './record-rows'

/** The column with the row buttons. */
export const ACTIONS = 'actions'

/** From this number of columns on, they are closer together. */
const MANY = 8

interface Table<Row> {
  columns: readonly Column<Row>[]
  numbered?: boolean
  dense?: boolean
}

/** Tables with more columns than this scroll anyway, so texts of up to `SHORT` characters are not wrapped. */
const MOST_WRAPPED = 16
/** The length of a date with its time. */
const SHORT = 16

/** Returns a class that keeps dates and numbers on one line, or gives longer text a wider column. */
const classOfText = (text: string, isWide: boolean) => {
  if (isWide && text.length <= SHORT) return 'short'
  if (/^\d\d-\d\d-\d{4} /.test(text)) return 'moment'
  if (text.length > 60) return 'prose'
  if (text.length > 20) return 'long'
  return !text.includes(' ') && 'whole'
}

/** Returns the columns of a table in their order, and how each of them is drawn. */
export function useTableColumns<Row extends object>(
  table: Table<Row>,
  { hasButtons, isPaged }: { hasButtons: () => boolean; isPaged: () => boolean },
) {
  /** All columns except the row buttons. */
  const data = computed(() => table.columns.filter(({ value }) => value !== ACTIONS))
  const shown = computed<readonly Column<Row>[]>(() =>
    hasButtons() && data.value.length === table.columns.length
      ? [...table.columns, { text: 'Action', value: ACTIONS, align: 'end' }]
      : table.columns,
  )
  const headings = computed<readonly Column<Row>[]>(() =>
    table.numbered ? [{ text: 'S.No', value: SERIAL, sortable: !isPaged() }, ...shown.value] : shown.value,
  )

  /**
   * The column that names a record. On a phone it is the title of the card, where a number would say nothing.
   */
  const lead = computed(
    () =>
      data.value.find((column) => column.lead) ??
      data.value.find(({ value, align }) => value !== SERIAL && align !== 'end'),
  )

  /** Columns that stay in view are side by side: each leaves room for those after it. */
  const places = computed(() => {
    const found: Record<string, { insetInlineEnd: string }> = {}
    let taken = 0
    for (const { value, stays, width } of [...shown.value].reverse()) {
      if (!stays && value !== ACTIONS) continue
      if (taken) found[value] = { insetInlineEnd: `${taken}px` }
      taken += Number(width) || 0
    }
    return found
  })

  const classesOf = ({ value, align, stays }: Column<Row>) => [
    align,
    { stays: stays || value === ACTIONS, actions: value === ACTIONS, number: value === SERIAL },
    { lead: value === lead.value?.value },
  ]

  return {
    data,
    shown,
    headings,
    isDense: computed(() => table.dense || headings.value.length >= MANY),
    nameOf: (row: Row) => (lead.value ? cellText(lead.value, row) : ''),
    isSortable: ({ value, sortable }: Column<Row>) => value !== ACTIONS && sortable !== false,
    classesOf,
    /** A width in pixels also applies if the list is too wide and scrolls. */
    styleOf: ({ value, width }: Column<Row>) => {
      const size = typeof width === 'number' ? `${width}px` : width
      return { ...places.value[value], width: size, minWidth: typeof width === 'number' ? size : undefined }
    },
    cellOf: (column: Column<Row>, row: Row) => ({
      class: [classesOf(column), classOfText(cellText(column, row), headings.value.length > MOST_WRAPPED)],
      style: places.value[column.value],
      'data-heading': column.text,
    }),
  }
}
