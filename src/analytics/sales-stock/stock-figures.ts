import { global_totalCalculator } from '@/kit/values/list-rows'

/** Too little in stock is green, as it can be reordered; too much is red. */
export const signColor = (value: unknown) => (Number(value) >= 0 ? 'green' : 'red')

/** The sums of some fields, without the tails that sums of fractions grow. */
export const sumsOf = <Row extends object>(rows: readonly Row[], fields: readonly (keyof Row & string)[]) =>
  Object.fromEntries(
    fields.map((field) => [field, Math.round(global_totalCalculator(field, [...rows]) * 100) / 100]),
  ) as Partial<Row>
