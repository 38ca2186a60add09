import { isBlank, type Id } from '@/kit/values/ids'

/** A record from the server, which may include the id of its entity. */
export interface OfEntity {
  entity_id?: Id | null
}

/**
 * Returns the entity to send with a changed record, so that the record stays where it is whichever entity the
 * user has chosen. If it is not known, nothing is sent, and the server keeps what it has.
 */
export const ownEntity = ({ entity_id }: OfEntity): { entity_id?: Id } =>
  isBlank(entity_id) ? {} : { entity_id }
