import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

/** The user account of this entity that signs in with an e-mail. */
export async function accountWith(email: string): Promise<{ id: Id } | undefined> {
  const [account] = listOf<{ id: Id }>(
    await $tenant.get(path`validate_mail_user/${email}/${session.text('ENTITY_ID')}`),
  )
  return account
}
