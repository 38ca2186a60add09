import { toRaw } from 'vue'
import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import { global_push_toast } from '@/kit/messages/toast'
import type { Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { ifFound, wasRejected } from '@/kit/requests/rejections'
import { isOn } from '@/kit/values/switches'
import { ExplainedError, withReason } from '@/kit/requests/save-failure'
import type { Grant } from './product-lines'
import { linkAccount, noteInactive, referenceNumber } from './link-account'
import { ownAccount, unlinkedAccount } from './account-with'
import { accountAdder, putInCharge } from './add-account'
import { moveAccounts, moveReportees } from './move-account'
import { grantProducts, type Account, type MissingGrants } from './user-products'

/** An employee who is to become a user, as lists of employees contain them. */
export interface FutureUser {
  id: Id
  EmpNo: string
  /** Includes the employee number. */
  Name: string
  Email: string
  branch?: Id | null
  department?: Id | null
  subdepartment?: Id | null
  designation?: Id | null
  /** 0 if the employee reports to no one. */
  reporting_to?: Id | null
  /** Set for the head of the organisation. */
  higher_position?: boolean | number | null
  /** Links the employee to the user account. If it is empty, a new one is saved there. */
  refno?: string | null
  /** The TBD position that the employee fills. */
  tbd_id?: Id | null
  /** How many people report to the employee. */
  parentEmployee?: number | null
  Profile_Pic?: unknown
  secondary_branch?: Id[] | null
  secondary_route?: Id[] | null
}

export interface UserOptions {
  /** The company for which the user is created, and who creates them. */
  origin: Origin
  /** Whether the server emails the first password to the new user. */
  mail: boolean
  /** Whether the email already signs in to a sister company. The user then keeps that password. */
  knownInGroup?: boolean
  /** All employees who become users in the same step. */
  newUsers?: readonly FutureUser[]
}

export type UserOutcome =
  | ({ created: true } & MissingGrants)
  /** The employee's head must become a user first. `headEmail` is null if no head was found. */
  | { created: false; headEmail: string | null }

/** Unfinished attempts by employee. A retry continues with the account already created. */
const unfinished = new WeakMap<object, ReturnType<typeof accountAdder>>()

/** Returns the entities for which a user and their products are created. */
export const madeFor = ({ entity }: Pick<Origin, 'entity'>) => ({ entity: [entity] })

/**
 * Makes an employee a user with roles and products. Throws if a step fails; a retry with the same row creates
 * no second account. Products that could not be granted are returned as `missing`.
 */
export async function createUserFromEmployee(
  row: FutureUser,
  roles: readonly Id[],
  grants: readonly Grant[],
  options: UserOptions,
): Promise<UserOutcome> {
  if (!row.Email) throw new ExplainedError(`${row.Name} has no email address to sign in with.`)
  const head = await readHead(row, options.origin)
  if ('email' in head) return { created: false, headEmail: head.email }

  const key = toRaw(row)
  const addAccount = unfinished.get(key) ?? accountAdder(options.mail, options.origin)
  unfinished.set(key, addAccount)
  const adding = addAccount(userRecord(row, head.user, roles, grants, options.origin))
  const { account, isNew } = await orLinkOwn(adding, row, options.origin)
  if (!isNew) {
    const { id, Name: name, Email: email, reporting_to } = row
    void moveAccounts([{ employee: { id, name, email }, head: reporting_to }])
    void moveReportees(row, options.newUsers)
    return { created: true, account, missing: [] }
  }
  if (row.department) putInCharge(account.id, row.department, options.origin.entity)
  takeOver(row, account, options)
  const employee = { is_user: true, ...(!row.refno && { refno: referenceOf(row, options.origin) }) }
  await $tenant.put(path`employee/${row.id}`, { employee })
  void moveReportees(row, options.newUsers)
  unfinished.delete(key)
  return { created: true, account, missing: await grantProducts(account, grants, madeFor(options.origin)) }
}

/**
 * Waits for the new user account of an employee. If the server rejects it, links the one they already have.
 */
export async function orLinkOwn(
  adding: Promise<Account>,
  employee: FutureUser,
  origin: Origin,
): Promise<{ account: Account; isNew: boolean }> {
  try {
    return { account: await adding, isNew: true }
  } catch (error) {
    const account = wasRejected(error) && (await linkOwnAccount(employee, origin))
    if (!account) throw error
    return { account, isNew: false }
  }
}

/** Links an employee to the user account that they already have. Returns undefined if there is none. */
async function linkOwnAccount(row: FutureUser, origin: Origin): Promise<Account | undefined> {
  const { id, EmpNo: empno, refno, Name: name, Email: email } = row
  const own = await ownAccount({ id, email }).catch((error) => logFailure('Account of an employee', error))
  if (!own) return undefined
  await linkAccount({ id, empno, refno }, own.id, origin.entity)
  const account = { id: own.id, name, email }
  takeOver(row, account, { origin })
  global_push_toast('info', `${name} already had a user account, which keeps its roles and products.`)
  void noteInactive(own.id, email)
  return account
}

const referenceOf = ({ id, refno, EmpNo }: FutureUser, { entity }: Origin) =>
  referenceNumber({ id, refno, empno: EmpNo }, entity)

/** Returns the user to whom the employee reports, or the email of a head who is not a user yet. */
async function readHead(
  { reporting_to, higher_position }: FutureUser,
  { entity }: Origin,
): Promise<{ user: Id | null } | { email: string | null }> {
  const params = { entity_id: Number(entity) }
  const answer = await ifFound($tenant.get(path`get_report_id/${reporting_to || 0}`, { params }))
  const user: { id?: Id | null } = answer?.data.data ?? {}
  if (user.id || (isOn(higher_position) && !Number(reporting_to))) return { user: user.id ?? null }
  const email: string | null = answer?.data.employee?.email ?? null
  const unlinked = await unlinkedAccount(reporting_to || 0, email)
  return unlinked ? { user: unlinked } : { email }
}

function userRecord(
  row: FutureUser,
  reporting_to_id: Id | null,
  roles: readonly Id[],
  grants: readonly Grant[],
  origin: Origin,
) {
  return {
    name: row.Name,
    email: row.Email,
    roles,
    branch_id: row.branch,
    department_id: row.department,
    designation_id: row.designation,
    subdepartment_id: row.subdepartment,
    reporting_to_id,
    created_by: origin.user,
    emp_ref_no: referenceOf(row, origin),
    product_ids: grants.map(({ product_id }) => product_id),
    ...madeFor(origin),
    entity_id: origin.entity,
    profile_picture: row.Profile_Pic,
    secondary_branch: row.secondary_branch,
    secondary_route: row.secondary_route,
  }
}

/** Starts steps that the caller does not wait for. If one fails, the user can try it again. */
function takeOver(
  { id, tbd_id, Name }: FutureUser,
  account: Account,
  { knownInGroup, origin }: Omit<UserOptions, 'mail'>,
) {
  if (tbd_id)
    handOverPosition({ users_id: account.id, tbd_id, emp_id: id, entity: Number(origin.entity) }, Name)
  if (knownInGroup) {
    const params = { entity_id: origin.entity, mail: account.email, user_id: account.id }
    ask('password_update_entity_with_email', params, `${Name} cannot sign in with the existing password yet`)
  }
}

/** Hands the reportees and appraisees of a TBD position over to the employee who fills it. */
export const handOverPosition = (
  params: { users_id: Id; tbd_id: Id; emp_id: Id; entity: number },
  name: string,
) =>
  ask('user_reporting_update_tbd', params, `The reportees of the open position do not report to ${name} yet`)

async function ask(address: string, params: Record<string, unknown>, failure: string) {
  try {
    await $tenant.get(address, { params })
  } catch (error) {
    logFailure(address, error)
    const run = () => ask(address, params, failure)
    global_push_toast('error', withReason(`${failure}.`, error), { name: 'Try again', run })
  }
}
