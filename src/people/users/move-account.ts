import { fullName } from '@/frame/people/user-name'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { fewNames } from '@/kit/requests/partly-saved'
import { path } from '@/kit/requests/path'
import { withReason } from '@/kit/requests/save-failure'
import { ifFound } from '@/kit/requests/rejections'
import { sendAll } from '@/kit/requests/send-all'
import { sameId, toId, type Id } from '@/kit/values/ids'
import { readNumber } from '@/kit/values/numbers'
import { colleaguesOnce, findOwnAccount, unlinkedAccount, type ReadColleagues } from './account-with'

/** The fields with an employee's place in the organisation. User accounts have the same ones. */
const PLACE = ['branch_id', 'department_id', 'subdepartment_id', 'designation_id'] as const
type Place = Record<(typeof PLACE)[number], Id | null>

/** An employee who got a new place or a new head. */
export interface Move {
  employee: {
    id: Id
    name: string
    /** Loaded if it is missing. Null if the employee has none. */
    email?: string | null
  }
  /** The employee id of the new head. */
  head?: Id | null
  /** The part of the place that has changed. */
  place?: Partial<Place>
  /** Whether to leave out the warning that the account stays as it is. */
  isQuiet?: boolean
}

/**
 * Returns the part of an employee's place that a save has changed. `before` is the employee as loaded, where
 * the fields have no "_id": { branch: 1 }.
 */
export const changedPlace = (before: object, sent: Partial<Place>): Partial<Place> =>
  Object.fromEntries(
    PLACE.filter((field) => {
      const former: unknown = Reflect.get(before, field.replace('_id', ''))
      return sent[field] !== undefined && !sameId(sent[field], toId(former))
    }).map((field) => [field, sent[field]]),
  )

const isMove = ({ head, place = {} }: Move) => Boolean(head) || Object.keys(place).length > 0

/**
 * Gives the user accounts of employees their new place, and lets them report to the account of the new head:
 * escalations, teams and filters follow the accounts. If this fails, the user can try again.
 */
export async function moveAccounts(moves: readonly Move[], readColleagues = colleaguesOnce()): Promise<void> {
  const { failed } = await sendAll(moves.filter(isMove), (move) => moveAccount(move, readColleagues))
  if (!failed.length) return
  logFailure('Accounts of moved employees', failed[0]!.error)
  const names = fewNames(failed.map(({ item }) => item.employee.name))
  const what = `The employee data is saved, but not yet in the user account of ${names}.`
  global_push_toast('error', withReason(what, failed[0]!.error), {
    name: 'Try again',
    run: () => moveAccounts(failed.map(({ item }) => item)),
  })
}

interface NewUser {
  id: Id
  Name: string
  /** How many people report to them. */
  parentEmployee?: number | null
}

interface Reportee {
  id: Id
  reporting_to?: Id | null
}

/**
 * Lets the accounts of a new user's reportees report to the new account. Until then, they report to that of a
 * previous head. If this fails, the user can try again. Accounts created together with that of the head need
 * no move, so `newUsers` are left out.
 */
export async function moveReportees(head: NewUser, newUsers: readonly Reportee[] = []): Promise<void> {
  const isBelow = ({ reporting_to }: Reportee) => sameId(reporting_to, head.id)
  const settled = new Set(newUsers.filter(isBelow).map(({ id }) => String(id)))
  if ((readNumber(head.parentEmployee) ?? Infinity) <= settled.size) return
  const readColleagues = colleaguesOnce()
  try {
    const reportees = (await readColleagues()).filter((one) => isBelow(one) && !settled.has(String(one.id)))
    const moves = reportees.map(({ id, email, ...names }) => ({
      employee: { id, email, name: fullName(names) },
      head: head.id,
      isQuiet: true,
    }))
    await moveAccounts(moves, readColleagues)
  } catch (error) {
    logFailure('Reportees of a new user', error)
    const what = `The user accounts below ${head.Name} may still report to a previous head.`
    global_push_toast('error', withReason(what, error), {
      name: 'Try again',
      run: () => moveReportees(head, newUsers),
    })
  }
}

async function moveAccount(
  { employee: { id, email }, head, place, isQuiet }: Move,
  readColleagues: ReadColleagues,
) {
  const known = email === undefined ? await readEmail(id) : email
  const { account, left } = known ? await findOwnAccount({ id, email: known }, readColleagues) : {}
  if (left && !isQuiet) global_push_toast('warning', left)
  if (!account) return
  const reporting_to_id = head && (await readAccountOf(head, readColleagues))
  const user = { ...place, ...(reporting_to_id && { reporting_to_id }) }
  if (Object.keys(user).length) await $tenant.put(path`users/${account.id}`, { user })
}

const readEmail = async (id: Id): Promise<string | null> =>
  (await $tenant.get(path`employee/${id}`)).data.data.email

/** Returns the id of an employee's user account, if they have one. */
async function readAccountOf(employee: Id, readColleagues: ReadColleagues): Promise<Id | undefined> {
  const params = { entity_id: session.number('ENTITY_ID') }
  const answer = await ifFound(
    $tenant.get<{ data: { id?: Id } | null; employee?: { email?: string | null } }>(
      path`get_report_id/${employee}`,
      { params },
    ),
  )
  return answer?.data.data?.id ?? unlinkedAccount(employee, answer?.data.employee?.email, readColleagues)
}
