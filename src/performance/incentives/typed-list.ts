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

/** What differs between the lists of policies, levels and pay-out periods. */
export interface TypedColumns<Row> {
  of(type: string): readonly Column<Row>[]
  history: readonly Column<Row>[]
}
