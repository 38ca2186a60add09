import type { Id } from '@/kit/values/ids'
import type { PayFrequency } from './periods'

/** One period in which somebody is paid, as it is stored. */
export interface Payout {
  id: Id
  type: PayFrequency
  sub_type: string
  /** "15-07", or nothing while no day is set. */
  date: string | null
  effective_from: string | null
  effective_to: string | null
  unique_string: string
  /** Who is paid, as ratings and as goals name it. */
  employee_id?: Id
  emp_id?: Id
}

export interface DatedPeriod {
  sub_type: string
  frequency_id: Id
  date: string | null
}

/** All periods of one payee, with what they have in common. */
export type PayoutGroup<Row extends Payout = Payout> = Omit<Row, 'id' | 'date' | 'sub_type'> & {
  /** What the group is told by: the same after its periods have been replaced. */
  id: string
  period_array: DatedPeriod[]
}

/** One row for all periods that are alike in the fields given, in the order of their first ones. */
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
