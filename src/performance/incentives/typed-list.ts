import { computed } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'
import type { Column } from '@/kit/lists/record-rows'

/** A kind of rows with a tab of its own. */
export interface RowType {
  value: string
  title: string
}

export const HISTORY = 'history'

/** The type of most rows; the first of them on a tie, and where there are none. */
export function largestType(types: readonly RowType[], rowTypes: readonly string[]): string {
  const count = ({ value }: RowType) => rowTypes.filter((type) => type === value).length
  return types.reduce((best, type) => (count(type) > count(best) ? type : best)).value
}

/** A list that says little without the levels: where they could not be read, both are read again. */
export const withLevels = <Row>(list: ListedRows<Row>, levels: ListedRows<unknown>) =>
  computed(() => ({
    ...list,
    failed: list.failed || levels.failed,
    readAgain: async () => void (await Promise.all([levels.failed && levels.readAgain(), list.readAgain()])),
  }))

/** What differs between the lists of policies, levels and pay-out periods. */
export interface TypedColumns<Row> {
  of(type: string): readonly Column<Row>[]
  history: readonly Column<Row>[]
}
