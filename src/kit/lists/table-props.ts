import type { PickEntries } from '../fields/pick-entries'
import type { Rows } from './listed-rows'
import type { Column, ListQuery } from './record-rows'
import type { RowButton } from './row-buttons'
import type { TableTab } from './TableBar.vue'

/** What a page can say of its `RecordTable`. */
export interface TableProps<Row extends object> {
  /** The list itself, which also says that it is being read or could not be read, or rows that are at hand. */
  list: Rows<Row>
  columns: readonly Column<Row>[]
  /** Field that tells the rows apart. */
  rowId?: string
  /** Puts "S.No" first; a row keeps its number when the list is searched or sorted. */
  numbered?: boolean
  /** The buttons of each row; what is more than a button stands in the slot of the same name. */
  actions?: readonly RowButton<Row>[]
  /** What a filter of the list offers, by its key: entries, or the list that holds them. */
  offers?: (filter: string) => PickEntries['items']
  /** What is shown of the records; a host that does not follow it leaves it out. */
  query?: ListQuery
  tabs?: readonly TableTab[]
  /** False leaves out the search field. */
  searchable?: boolean
  /** Check boxes for all rows, or for those that the function admits. */
  selectable?: boolean | ((row: Row) => boolean)
  /**
   * The check box in the head stands for the rows of all pages, or for those that the function admits, and clears
   * all ticks when there are some. "found" changes the rows that the search leaves and no others, "unseen" takes in
   * those that it hides, "none" leaves the box out.
   */
  selectsAll?: boolean | 'found' | 'unseen' | 'none' | ((row: Row) => boolean)
  /** A click anywhere on a row ticks it. */
  ticksByRow?: boolean
  /** No pages: the next rows are drawn when the last ones come into view. */
  endless?: boolean
  pageSizes?: readonly number[]
  /** The foot tells the total alone. */
  brief?: boolean
  /** For rows that are compared column by column: their names stay in view, and a phone shows no cards. */
  pinned?: boolean
  /** The columns stand closer, and their heads take several lines; many columns do so by themselves. */
  dense?: boolean
  /** For rows that come in groups: the first one of each stands below a line with this text. */
  headOf?: (row: Row) => string
  /** The background of rows that stand out. */
  tint?: (row: Row) => string | undefined
  /** Makes a last line out of all rows that are found, such as their sums. */
  summary?: (rows: readonly Row[]) => Partial<Row>
  /** That line also stands below a list without rows. */
  summed?: boolean
  /** Said when there are no records, such as "No regions yet". */
  empty?: string
  /** Filters of the host are set that may hide all records. */
  filtered?: boolean
}
