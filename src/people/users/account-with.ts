import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import { isOn } from '@/kit/values/switches'

/** The user account of an entity that signs in with an e-mail, whoever it belongs to. */
export async function accountWith(
  email: string,
  entity = session.text('ENTITY_ID'),
): Promise<{ id: Id } | undefined> {
  const [account] = listOf<{ id: Id }>(await $tenant.get(path`validate_mail_user/${email}/${entity}`))
  return account
}

interface Holder {
  /** None yet for a newcomer. */
  id?: Id
  email: string
}

/**
 * The account of an employee. Several people can have one e-mail, some by mistake: then it belongs to the only user among
 * them, and where that is not this employee, it is `left` alone.
 */
export async function findOwnAccount({
  id,
  email,
}: Holder): Promise<{ account?: { id: Id }; left?: string }> {
  const account = await accountWith(email)
  if (!account) return {}
  const params = { active: true, entity_id: session.text('ENTITY_ID') }
  const employees = listOf<{ id: Id; email?: string | null }>(await $tenant.get('employee', { params }))
  const others = employees.filter((one) => !sameId(one.id, id) && sameText(one.email, email))
  if (others.length === 0) return { account }
  const areUsers = await Promise.all(others.map((one) => isUser(one.id)))
  if (id !== undefined && !areUsers.includes(true) && (await isUser(id))) return { account }
  return {
    left: `The user account with ${email} stays as it is, because another employee has the same email address.`,
  }
}

const isUser = async (id: Id) => isOn((await $tenant.get(path`employee/${id}`)).data.data.is_user)

/** The same for whoever is about to change the account: an account that is left alone is told of. */
export async function ownAccount(employee: Holder) {
  const { account, left } = await findOwnAccount(employee)
  if (left) global_push_toast('warning', left)
  return account
}
