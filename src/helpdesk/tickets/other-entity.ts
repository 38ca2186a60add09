import { session, type Entity } from '@/frame/session/session'

/** Returns the entity with this id, unless it is the current one or the user has no access to it. */
export const otherEntity = (id: unknown): Entity | undefined =>
  String(id) === session.text('ENTITY_ID')
    ? undefined
    : session.list<Entity>('entitydata').find((entity) => String(entity.id) === String(id))
