import { session } from '@/frame/session/session'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** Who saves an item, and when ("YYYY-MM-DD HH:mm:ss"). */
export interface Creator {
  userId: Id
  now: string
}

/** Returns the signed-in user and the current time. The id is a string, as in saved items. */
export const signedIn = (): Creator => ({ userId: session.text('USER_ID'), now: now() })
