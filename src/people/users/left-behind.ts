import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import { unfinishedRatings } from '../open-ratings'

/** A short timeout: the question shows these numbers together with warnings that matter more. */
const timeout = 5_000

/**
 * Returns a message about the lift tickets and the appraisals that an employee leaves to others, and about
 * their own appraisals, which no one can finish afterwards.
 */
export async function leftBehind(employee: Id, missed: (error: unknown) => void): Promise<string> {
  const [tickets, rated, unfinished] = await Promise.all([
    countLiftTickets(employee).catch(missed),
    countRated(employee).catch(missed),
    unfinishedRatings(employee).catch(missed),
  ])
  return [
    tickets && `Open lift tickets to hand over: ${tickets}.`,
    rated && `Employees who need another appraiser or reviewer: ${rated}.`,
    unfinished,
  ]
    .filter(Boolean)
    .join(' ')
}

const countLiftTickets = async (employee: Id) =>
  (await rowsOrNone($tenant.get(path`employee_ticket_status/${employee}`, { timeout }))).length

const ROLES = [
  'employee_appraiser1',
  'employee_appraiser2',
  'employee_appraiser3',
  'employee_reviewer',
] as const

/** Returns how many people an employee appraises or reviews, without those who have left. */
async function countRated(employee: Id): Promise<number> {
  const { data } = await $tenant.get<Partial<Record<(typeof ROLES)[number], Id[] | null>>>(
    path`get_reporting_id/${employee}`,
    { timeout },
  )
  const rated = new Set(ROLES.flatMap((role) => toIds(data[role]).map(String)))
  if (rated.size === 0) return 0
  const params = { active: false, entity_id: session.text('ENTITY_ID') }
  const left = await rowsOrNone<{ id: Id }>($tenant.get('employee', { params, timeout }))
  for (const { id } of [...left, { id: employee }]) rated.delete(String(id))
  return rated.size
}
