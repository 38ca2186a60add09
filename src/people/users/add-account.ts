import { $tenant } from '@/frame/requests/http'
import { currentOrigin, type Origin } from '@/frame/session/origin'
import { createOnce } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { wasRejected } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import { accountWith } from './account-with'
import type { Account } from './user-products'

interface NewAccount extends Record<string, unknown> {
  name: string
  email: string
  roles?: readonly Id[]
  department_id?: Id | null
}

const rolesOf = ({ roles }: { roles?: readonly Id[] | null }) => toIds(roles).map(String).sort().join()

/**
 * Finds the account that an earlier attempt has created. People may share an email, so the name must be the
 * same, too. An account with other roles is older, and must keep them.
 */
async function findAccount(user: NewAccount, { entity }: Origin): Promise<Pick<Account, 'id'> | undefined> {
  const account = await accountWith(user.email, entity)
  const stored =
    account && (await $tenant.get<{ data: NewAccount | null }>(path`users/${account.id}`)).data.data
  return stored?.name === user.name && ['', rolesOf(user)].includes(rolesOf(stored))
    ? { id: account!.id }
    : undefined
}

/**
 * Returns a function that adds a user. The server creates the first password and emails it if `mail` is set.
 * A retry continues with the account that already exists.
 */
export function accountAdder(mail: boolean, origin = currentOrigin()) {
  const change = ({ id }: Pick<Account, 'id'>, user: NewAccount) => $tenant.put(path`users/${id}`, { user })
  const create = createOnce({
    find: async (user: NewAccount) => [(await findAccount(user, origin)) ?? []].flat(),
    // No one has two accounts.
    known: () => [],
    async create(user): Promise<Pick<Account, 'id'>> {
      const { data } = await $tenant.post('users', { user }, { params: { mail_flag: mail } })
      return data.data
    },
    change,
  })

  return async function (user: NewAccount): Promise<Account> {
    const record = await create(user).catch(async (error) => {
      // An earlier visit may have created the account without getting the response.
      const known = wasRejected(error) && (await findAccount(user, origin).catch(() => undefined))
      if (!known) throw error
      await change(known, user)
      return known
    })
    const { name, email, department_id } = user
    return { name, email, department_id, ...record }
  }
}

/** Puts a new user in charge of the help desk services that everyone in the department looks after. */
export function putInCharge(user_id: Id, dept_id: Id | null | undefined, entity: Id) {
  const params = { dept_id, entity, user_id }
  $tenant.get('update_userTo/service', { params }).catch((error) => logFailure('Help desk', error))
}
