import { $api } from '../requests/http'
import { session, type Entity } from '../session/session'
import { switchEntries, type EntitySwitchAnswer } from '../sign-in/session-entries'

/**
 * Moves the whole session to another entity; afterwards the page has to be loaded anew. The entity is stored
 * before the request, which is made in its name, and put back when the request fails.
 */
export async function switchEntity(entity: Entity): Promise<void> {
  const before = { ENTITY_ID: session.text('ENTITY_ID'), entity_name: session.text('entity_name') }
  session.store({ ENTITY_ID: String(entity.id), entity_name: entity.name })
  try {
    const { data } = await $api.get<EntitySwitchAnswer>('get_email_by_entity', {
      params: { email: session.text('USER_EMAIL'), entity_id: entity.id },
    })
    session.store(switchEntries(data))
  } catch (error) {
    if (before.ENTITY_ID) session.store(before)
    else session.remove('ENTITY_ID', 'entity_name')
    throw error
  }
}

/** Several entities and none chosen yet: the user has to say where to work. */
export const mustChooseEntity = () => !session.number('ENTITY_ID') && session.list('entitydata').length > 1
