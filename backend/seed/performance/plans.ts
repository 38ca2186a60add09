/*
 * Turns a small text table into individual development plans. Employees, users and KPIs are looked
 * up by name or email, so they have to be seeded before.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder } from '../rows'

/** Plan, employee, KPI, days until it should be completed, and status. */
const PLANS = `
  Find faults in door drives without help, Imran, Call-backs, 45, In progress
  Run the monthly safety talk, Imran, Training hours, 20, Assigned
  Lead the renewal talks of one large customer, Vikram, Contracts renewed, 90, Yet to Start
  Close the books within three days, Meera, Bills sent, -10, Completed
`

/** Adds individual development plans, which belong to the service manager. */
export function seedPlans(records: Records) {
  // Searches only this entity and gives undefined if nothing matches.
  const idOf = (table: string, fields: object) =>
    records.where(table, { ...fields, entity_id: records.entity })[0]?.id
  const head = idOf('employee', { name: 'Vikram' })
  const lines = PLANS.trim()
    .split('\n')
    .map((line) => line.trim().split(', '))
  // Negative days lie in the past, so the completed plan was due ten days ago. The assignee is
  // found by the email made from the first name, and the list stays empty without such a user.
  adder(records)(
    'idp',
    lines.map(([plans, person, kpi_name, days, status]) => ({
      plans,
      status,
      completion_date: toDay(addDays(records.now, Number(days))),
      tbl_kpi_additions_id: idOf('tbl_kpi_additions', { kpi_name }),
      skills: [],
      assignees: records.where('users', { email: `${person!.toLowerCase()}@acme.co` }).map(({ id }) => id),
      department_list: [],
      employee_id: head,
    })),
  )
}
