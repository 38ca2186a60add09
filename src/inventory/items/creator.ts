import { session } from '@/frame/session/session'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** Who writes an item, and when: "YYYY-MM-DD HH:mm:ss". */
export interface Creator {
  userId: Id
  now: string
}

/** The signed-in user, as the session has the id: records of items name their writer by that text. */
export const signedIn = (): Creator => ({ userId: session.text('USER_ID'), now: now() })
