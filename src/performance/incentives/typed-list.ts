import { computed } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'
import type { Column } from '@/kit/lists/record-rows'

/** A type of row, which has its own tab. */
export interface RowType {
  value: string
  title: string
}

export const HISTORY = 'history'

/** Returns the most frequent type, or the first of them if there is a tie or no row. */
export function largestType(types: readonly RowType[], rowTypes: readonly string[]): string {
  const count = ({ value }: RowType) => rowTypes.filter((type) => type === value).length
  return types.reduce((best, type) => (count(type) > count(best) ? type : best)).value
}

/** Adds the state of the rating levels to a list that needs them. Reloading it also retries the levels. */
export const withLevels = <Row>(list: ListedRows<Row>, levels: ListedRows<unknown>) =>
  computed(() => ({
    ...list,
    failed: list.failed || levels.failed,
    readAgain: async () => void (await Promise.all([levels.failed && levels.readAgain(), list.readAgain()])),
  }))

/** The columns for each type, and for the history of all types. */
export interface TypedColumns<Row> {
  of(type: string): readonly Column<Row>[]
  history: readonly Column<Row>[]
}
