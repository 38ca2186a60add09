import { $tenant } from '@/frame/http'
import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { accountWith } from './account-with'
import type { Account } from './user-products'

interface NewAccount extends Record<string, unknown> {
  name: string
  email: string
  department_id?: Id | null
}

/**
 * Stores one new user, whose first password the back end makes and, with `mail`, sends. Another try goes on with the
 * account that is there. Who is an employee already owns whatever account has the e-mail; `find` can be stricter.
 */
export function accountAdder(
  mail: boolean,
  find: (user: NewAccount) => Promise<Pick<Account, 'id'> | undefined> = ({ email }) => accountWith(email),
) {
  const create = createOnce(find, async (user) => {
    const { data } = await $tenant.post('users', { user }, { params: { mail_flag: mail } })
    return data.data as Pick<Account, 'id'>
  })

  return async function (user: NewAccount): Promise<Account> {
    const { record, isNew } = await create(user)
    if (!isNew) await $tenant.put(path`users/${record.id}`, { user })
    const { name, email, department_id } = user
    return { name, email, department_id, ...record }
  }
}
