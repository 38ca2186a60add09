import type { OfEntity } from '@/approvals/own-entity'
import { session } from '@/frame/session/session'
import { sameId, type Id } from '@/kit/values/ids'

/** Returns the name of a record's entity, or that of the current one if it is not known. */
export function entityName({ entity_id }: OfEntity = {}): string {
  const own = session
    .list<{ id: Id; name: string }>('entitydata')
    .find(({ id }) => entity_id && sameId(id, entity_id))
  return own?.name ?? session.text('entity_name')
}
