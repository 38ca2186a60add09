import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { session } from './session'

/**
 * Returns the entity to send with a changed record, so that it stays where it is. Records of all entities have
 * none. If the server did not send the record's entity, this is the current one.
 */
export function entityOf(stored: object, current: Id | null = session.text('ENTITY_ID')): Id | null {
  const { entity, entity_id } = stored as { entity?: Id | null; entity_id?: Id | null }
  if (entity === undefined && entity_id === undefined) return current
  const own = isBlank(entity_id) ? entity : entity_id
  if (isBlank(own)) return null
  return sameId(own, current) ? current : own
}
