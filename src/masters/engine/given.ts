import { session } from '@/frame/session'

/** What every form and list knows besides its own fields. */
export interface Given {
  entity: number | null
  user: number | null
  /** The record under edit, by the id of the route; empty on an add form. */
  id: string
  /** That record as it was read; fields that the form does not show are sent back from here. */
  loaded: Record<string, unknown>
  /** The entries that the pick lists of the form offer, by the keys of their fields. */
  entries: Record<string, Record<string, unknown>[]>
}

/** The session's part of what lists and forms know; a form adds its record. */
export const given = (record: Partial<Pick<Given, 'id' | 'loaded'>> = {}): Given => ({
  entity: session.number('ENTITY_ID'),
  user: session.number('USER_ID'),
  id: '',
  loaded: {},
  entries: {},
  ...record,
})
