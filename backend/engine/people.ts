import type { Call } from './call'
import type { Records } from './records'
import type { Row } from './table'

/** The signed-in user as an employee. */
export const ownEmployees = ({ records, user }: Call): Row[] =>
  user.record.emp_ref_no ? records.holding('employee', 'refno', user.record.emp_ref_no) : []

/** The signed-in employee with everyone below, by employee id. */
export const reportingLine = (call: Call): ReadonlySet<number> =>
  call.records.kept(`employees below user ${call.user.id}`, ['employee', 'users'], () =>
    withAllBelow(call.records, 'employee', 'reporting_to', ownEmployees(call)),
  )

/** The signed-in user with everyone below, by user id. */
export const usersBelow = ({ records, user }: Call): ReadonlySet<number> =>
  records.kept(`users below ${user.id}`, ['users'], () =>
    withAllBelow(records, 'users', 'reporting_to_id', [user]),
  )

/** Some people with everybody below them, by id. */
export function withAllBelow(records: Records, table: string, head: string, first: { id: number }[]) {
  const line = new Set(first.map(({ id }) => id))
  // A set visits what is added on the way, and nobody twice: circles end.
  for (const above of line) {
    for (const { id } of records.holding(table, head, above)) line.add(id)
  }
  return line
}

export const fullName = (person?: Record<string, unknown>) =>
  [person?.name, person?.last_name].filter(Boolean).join(' ')
