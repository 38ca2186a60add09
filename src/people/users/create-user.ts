import { toRaw } from 'vue'
import { $tenant } from '@/frame/requests/http'
import type { Origin } from '@/frame/session/origin'
import { global_push_toast } from '@/kit/messages/toast'
import type { Id } from '@/kit/values/ids'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Grant } from './product-lines'
import { accountAdder } from './add-account'
import { grantProducts, type Account, type MissingGrants } from './user-products'

/** What a list of employees knows of somebody who is to become a user. */
export interface FutureUser {
  id: Id
  /** With the employee number. */
  Name: string
  Email: string
  branch?: Id | null
  department?: Id | null
  subdepartment?: Id | null
  designation?: Id | null
  /** 0 for nobody. */
  reporting_to?: Id | null
  /** The top of the reporting tree. */
  higher_position?: boolean | number | null
  refno?: string | null
  /** The open position that the employee fills. */
  tbd_id?: Id | null
  Profile_Pic?: unknown
  secondary_branch?: Id[] | null
  secondary_route?: Id[] | null
}

export interface UserOptions {
  /** For which company the user is made, and by whom. */
  origin: Origin
  /** Whether the back end mails the new user the first password. */
  mail: boolean
  /** Takes over the picture, the further branches and routes, and the people who wait for the open position. */
  whole?: boolean
  /** The e-mail signs in at a sister company already, and keeps the password that it has there. */
  knownInGroup?: boolean
}

export type UserOutcome =
  | ({ created: true } & MissingGrants)
  /** The reporting head has to become a user first; null when the employee has no head at all. */
  | { created: false; headEmail: string | null }

/** What is under way for employees who could not be made users: another try goes on with their accounts. */
const unfinished = new WeakMap<object, ReturnType<typeof accountAdder>>()

/** For which entities a user and the products are made. */
export const madeFor = ({ entity }: Pick<Origin, 'entity'>) => ({ entity: [entity] })

/**
 * Makes an employee a user with roles and products. It rejects when a step fails, and a second try with the same row
 * never creates a second account; products that could not be granted are answered instead.
 */
export async function createUserFromEmployee(
  row: FutureUser,
  roles: readonly Id[],
  grants: readonly Grant[],
  options: UserOptions,
): Promise<UserOutcome> {
  const head = await readHead(row, options.origin)
  if ('email' in head) return { created: false, headEmail: head.email }

  const key = toRaw(row)
  const addAccount = unfinished.get(key) ?? accountAdder(options.mail, options.origin)
  unfinished.set(key, addAccount)
  const account = await addAccount(userRecord(row, head.user, roles, grants, options))
  takeOver(row, account, options)
  await $tenant.put(path`employee/${row.id}`, { employee: { is_user: true } })
  unfinished.delete(key)
  return { created: true, account, missing: await grantProducts(account, grants, madeFor(options.origin)) }
}

/** The user to whom the employee reports, or the e-mail of a head who is no user yet. */
async function readHead(
  { reporting_to, higher_position }: FutureUser,
  { entity }: Origin,
): Promise<{ user: Id | null } | { email: string | null }> {
  const { data } = await $tenant.get(path`get_report_id/${reporting_to || 0}`, {
    params: { entity_id: Number(entity) },
  })
  const user: { id?: Id | null } = data.data ?? {}
  if (user.id || (higher_position && !reporting_to)) return { user: user.id ?? null }
  return { email: data.employee?.email ?? null }
}

function userRecord(
  row: FutureUser,
  reporting_to_id: Id | null,
  roles: readonly Id[],
  grants: readonly Grant[],
  { whole, origin }: UserOptions,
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
    emp_ref_no: row.refno,
    product_ids: grants.map(({ product_id }) => product_id),
    ...madeFor(origin),
    entity_id: origin.entity,
    ...(whole && {
      profile_picture: row.Profile_Pic,
      secondary_branch: row.secondary_branch,
      secondary_route: row.secondary_route,
    }),
  }
}

/** Steps for which nobody waits; the user learns of those that fail. */
function takeOver(
  { id, tbd_id, Name }: FutureUser,
  account: Account,
  { whole, knownInGroup, origin }: UserOptions,
) {
  if (whole && tbd_id) {
    const params = { users_id: account.id, tbd_id, emp_id: id, entity: Number(origin.entity) }
    ask(
      'user_reporting_update_tbd',
      params,
      `The reportees of the open position do not report to ${Name} yet`,
    )
  }
  if (knownInGroup) {
    const params = { entity_id: origin.entity, mail: account.email, user_id: account.id }
    ask('password_update_entity_with_email', params, `${Name} cannot sign in with the existing password yet`)
  }
}

async function ask(address: string, params: Record<string, unknown>, failure: string) {
  try {
    await $tenant.get(address, { params })
  } catch (error) {
    logFailure(address, error)
    global_push_toast('error', failure, { name: 'Try again', run: () => ask(address, params, failure) })
  }
}
