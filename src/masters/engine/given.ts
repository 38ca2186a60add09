import { session } from '@/frame/session'
import type { Given } from './definition'

/** The session's part of what lists and forms know; a form adds its record. */
export const given = (record: Partial<Pick<Given, 'id' | 'loaded'>> = {}): Given => ({
  entity: session.number('ENTITY_ID'),
  user: session.number('USER_ID'),
  id: '',
  loaded: {},
  entries: {},
  ...record,
})
