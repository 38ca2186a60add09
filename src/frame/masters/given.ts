import { session } from '../session/session'
import type { Id } from '@/kit/values/ids'

/** What the functions of forms and lists receive besides the values of the fields. */
export interface Given {
  /**
   * Strings, as in the session. Some groups of masters convert them to numbers. A changed record gets its own
   * entity, which is null if it belongs to all of them.
   */
  entity: Id | null
  user: Id | null
  /** The id of the record being edited. Empty for a new one. */
  id: string
  /** The record being edited, as it was loaded. Contains the fields that the form does not show. */
  loaded: Record<string, unknown>
  /** The options of the form's pick lists, by the key of their field. */
  entries: Record<string, Record<string, unknown>[]>
}

/** Returns the entity and the user of the session, with the record that a form passes. */
export const given = (record: Partial<Pick<Given, 'id' | 'loaded'>> = {}): Given => ({
  entity: session.text('ENTITY_ID'),
  user: session.text('USER_ID'),
  id: '',
  loaded: {},
  entries: {},
  ...record,
})
