import type { Id } from '@/kit/values/ids'
import type { PayFrequency } from './periods'

/** A period in which someone is paid, as it is saved. */
export interface Payout {
  id: Id
  type: PayFrequency
  sub_type: string
  /** The pay-out date, such as "15-07", or null if none is set. */
  date: string | null
  effective_from: string | null
  effective_to: string | null
  unique_string: string
  /** The employee's id: in `employee_id` for ratings, in `emp_id` for goals. */
  employee_id?: Id
  emp_id?: Id
}

export interface DatedPeriod {
  sub_type: string
  frequency_id: Id
  date: string | null
}

/** All periods of one payee, with the fields that they share. */
export type PayoutGroup<Row extends Payout = Payout> = Omit<Row, 'id' | 'date' | 'sub_type'> & {
  /** Made from the key fields, so that it stays the same after the periods are replaced. */
  id: string
  period_array: DatedPeriod[]
}

/** Combines periods that have the same values in `keys` into one row. */
export function groupPayouts<Row extends Payout>(
  rows: readonly Row[],
  keys: readonly (keyof Row)[],
): PayoutGroup<Row>[] {
  const groups = new Map<string, Row[]>()
  for (const row of rows) {
    const id = JSON.stringify(keys.map((key) => String(row[key])))
    groups.set(id, [...(groups.get(id) ?? []), row])
  }
  return [...groups].map(([id, members]) => {
    const { date: _date, sub_type: _period, ...shared } = members[0]!
    const period_array = members
      .toSorted((one, other) => Number(one.id) - Number(other.id))
      .map(({ sub_type, id: frequency_id, date }) => ({ sub_type, frequency_id, date }))
    return { ...shared, id, period_array } as unknown as PayoutGroup<Row>
  })
}
