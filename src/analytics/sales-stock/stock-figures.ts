import { global_totalCalculator } from '@/kit/values/list-rows'

/** Returns green for pieces to reorder, and red for pieces to remove. */
export const signColor = (value: unknown) => (Number(value) >= 0 ? 'green' : 'red')

/** Returns the sums of some fields, rounded to two decimals. */
export const sumsOf = <Row extends object>(rows: readonly Row[], fields: readonly (keyof Row & string)[]) =>
  Object.fromEntries(
    fields.map((field) => [field, Math.round(global_totalCalculator(field, [...rows]) * 100) / 100]),
  ) as Partial<Row>
