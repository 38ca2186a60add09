import { knownLeavers } from '@/approvals/leavers'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import { isOn } from '@/kit/values/switches'

interface FoundAccount {
  id: Id
  /** The email with which the account was found. */
  email: string
}

/**
 * Finds the user account with this email in an entity, no matter whose it is. If the email contains capitals,
 * it also looks in lower case: accounts added in "Users" are saved like that, and the server may be case-sensitive.
 */
export async function accountWith(
  email: string,
  entity = session.text('ENTITY_ID'),
): Promise<FoundAccount | undefined> {
  for (const spelling of new Set([email, email.toLowerCase()])) {
    const found = await rowsOrNone<{ id: Id }>($tenant.get(path`validate_mail_user/${spelling}/${entity}`))
    if (found[0]) return { id: found[0].id, email: spelling }
  }
  return undefined
}

interface Holder {
  /** Missing for a new employee. */
  id?: Id
  email: string
}

interface Colleague {
  id: Id
  name: string
  last_name?: string | null
  email?: string | null
  reporting_to?: Id | null
}

/** Loads the active employees, to find out who shares an email. */
export type ReadColleagues = () => Promise<Colleague[]>

const readColleagues: ReadColleagues = () =>
  rowsOrNone($tenant.get('employee', { params: { active: true, entity_id: session.text('ENTITY_ID') } }))

/** Returns a function that loads the active employees only once, for changes of many accounts. */
export function colleaguesOnce(): ReadColleagues {
  let reading: Promise<Colleague[]> | undefined
  return () => (reading ??= readColleagues())
}

/**
 * Finds the user account of an employee. If several employees share the email, the account belongs to the
 * only user among them. Unless that is this employee, `left` explains why the account stays as it is.
 */
export async function findOwnAccount(
  { id, email }: Holder,
  read = readColleagues,
): Promise<{ account?: FoundAccount; left?: string }> {
  const account = await accountWith(email)
  if (!account) return {}
  const others = (await read()).filter((one) => !sameId(one.id, id) && sameText(one.email, email))
  if (others.length === 0) return { account }
  const areUsers = await Promise.all(others.map((one) => isUser(one.id)))
  if (id !== undefined && !areUsers.includes(true) && (await isUser(id))) return { account }
  return {
    left: `The user account with ${email} stays as it is, because another employee has the same email address.`,
  }
}

/** Whether an employee is marked as a user. */
export const isUser = async (id: Id) => isOn((await $tenant.get(path`employee/${id}`)).data.data.is_user)

/** Finds the account of an employee in order to change it. Warns the user if it has to stay as it is. */
export async function ownAccount(employee: Holder, read = readColleagues) {
  const { account, left } = await findOwnAccount(employee, read)
  if (left) global_push_toast('warning', left)
  return account
}

/**
 * Finds the active account of an employee by email, for heads whose account is not linked to them. Returns
 * undefined if there is none or if it cannot be loaded.
 */
export async function unlinkedAccount(id: Id, email: string | null | undefined, read = readColleagues) {
  if (!email) return undefined
  try {
    const { account } = await findOwnAccount({ id, email }, read)
    return account && !(await knownLeavers()).has(String(account.id)) ? account.id : undefined
  } catch (error) {
    logFailure('Account of a head', error)
    return undefined
  }
}
