import { session } from '../session/session'
import type { Id } from '@/kit/values/ids'

/** What every form and list knows besides its own fields. */
export interface Given {
  /** Texts, as the session holds them. A group whose back end takes numbers turns them into such. */
  entity: Id | null
  user: Id | null
  /** The record under edit, by the id of the route; empty on an add form. */
  id: string
  /** That record as it was read; fields that the form does not show are sent back from here. */
  loaded: Record<string, unknown>
  /** The entries that the pick lists of the form offer, by the keys of their fields. */
  entries: Record<string, Record<string, unknown>[]>
}

/** The session's part of what lists and forms know; a form adds its record. */
export const given = (record: Partial<Pick<Given, 'id' | 'loaded'>> = {}): Given => ({
  entity: session.text('ENTITY_ID'),
  user: session.text('USER_ID'),
  id: '',
  loaded: {},
  entries: {},
  ...record,
})
