import type { PickEntries } from '../fields/pick-entries'
import type { Rows } from './listed-rows'
import type { Column, ListQuery } from './record-rows'
import type { RowButton } from './row-buttons'
import type { TableTab } from './TableBar.vue'

/** The props of `RecordTable`. */
export interface TableProps<Row extends object> {
  /** Plain rows, or a list from the server, which also says whether it is loading or has failed. */
  list: Rows<Row>
  columns: readonly Column<Row>[]
  /** The field that identifies a row. */
  rowId?: string
  /** Adds the column "S.No". A row keeps its number when the list is searched or sorted. */
  numbered?: boolean
  /** The buttons of each row. Use the slot of the same name for anything more than a button. */
  actions?: readonly RowButton<Row>[]
  /** Returns the entries of a filter by its key, or the list that holds them. */
  offers?: (filter: string) => PickEntries['items']
  /** The page, search text and order, if the host keeps them itself. */
  query?: ListQuery
  tabs?: readonly TableTab[]
  /** Whether there is a search field. */
  searchable?: boolean
  /** Adds checkboxes to all rows, or to those for which the function returns true. */
  selectable?: boolean | ((row: Row) => boolean)
  /**
   * The rows that the checkbox in the header selects. By default these are the rows of the page.
   * - "found": all rows that match the search. The other rows stay as they are.
   * - true or a function: all rows that match the search, or those of them for which the function returns
   * true. If any row is selected, the checkbox clears the whole selection instead.
   * - "none": there is no checkbox in the header.
   */
  selectsAll?: boolean | 'found' | 'none' | ((row: Row) => boolean)
  /** Whether a click anywhere on a row selects it. */
  ticksByRow?: boolean
  /** Draws more rows when the last ones come into view, instead of showing pages. */
  endless?: boolean
  pageSizes?: readonly number[]
  /** Whether the footer shows only the total. */
  brief?: boolean
  /** For rows that are compared column by column: their names stay in view, and a phone shows no cards. */
  pinned?: boolean
  /** Puts the columns closer together and wraps their headings. Tables with many columns do so by default. */
  dense?: boolean
  /** Returns the name of a row's group, which is shown above the first row of the group. */
  headOf?: (row: Row) => string
  /** Returns the background of a highlighted row. */
  tint?: (row: Row) => string | undefined
  /** Returns a last line for all rows found, such as their sums. */
  summary?: (rows: readonly Row[]) => Partial<Row>
  /** Whether to show the `summary` even if there are no rows. */
  summed?: boolean
  /** The message if there are no records, such as "No regions yet". */
  empty?: string
  /** Whether the host has filters that may hide all records. */
  filtered?: boolean
}
