import type { Call } from './call'
import type { Records } from './records'
import type { Row } from './table'

/** Returns the employee record of the signed-in user, as a list that may be empty. */
export const ownEmployees = ({ records, user }: Call): Row[] =>
  user.record.emp_ref_no ? records.holding('employee', 'refno', user.record.emp_ref_no) : []

/** Returns the employee ids of the signed-in user and everyone below them. */
export const reportingLine = (call: Call): ReadonlySet<number> =>
  call.records.kept(`employees below user ${call.user.id}`, ['employee', 'users'], () =>
    withAllBelow(call.records, 'employee', 'reporting_to', ownEmployees(call)),
  )

/** Returns the user ids of the signed-in user and everyone below them. */
export const usersBelow = ({ records, user }: Call): ReadonlySet<number> =>
  records.kept(`users below ${user.id}`, ['users'], () =>
    withAllBelow(records, 'users', 'reporting_to_id', [user]),
  )

/** Returns the ids of these people and everyone below them. */
export function withAllBelow(records: Records, table: string, head: string, first: { id: number }[]) {
  const line = new Set(first.map(({ id }) => id))
  // The loop also visits ids added on the way, each only once, so circular reporting lines end.
  for (const above of line) {
    for (const { id } of records.holding(table, head, above)) line.add(id)
  }
  return line
}

export const fullName = (person?: Record<string, unknown>) =>
  [person?.name, person?.last_name].filter(Boolean).join(' ')
