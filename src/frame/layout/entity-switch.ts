import { $api } from '../requests/http'
import { session, type Entity } from '../session/session'
import { switchEntries, type EntitySwitchAnswer } from '../sign-in/session-entries'

/** Set while this device still has to be registered for the user's account in the new entity. */
const UNREGISTERED = 'unregistered'

/**
 * Switches the session to another entity. The page has to be reloaded afterwards. The new entity is saved
 * before the request, and the previous one is restored if that fails.
 */
export async function switchEntity(entity: Entity): Promise<void> {
  const account = session.text('USER_ID')
  const before = { ENTITY_ID: session.text('ENTITY_ID'), entity_name: session.text('entity_name') }
  session.store({ ENTITY_ID: String(entity.id), entity_name: entity.name })
  try {
    const { data } = await $api.get<EntitySwitchAnswer>('get_email_by_entity', {
      params: { email: session.text('USER_EMAIL'), entity_id: entity.id },
    })
    session.store(switchEntries(data))
    if (session.text('USER_ID') !== account) sessionStorage.setItem(UNREGISTERED, 'yes')
  } catch (error) {
    if (before.ENTITY_ID) session.store(before)
    else session.remove('ENTITY_ID', 'entity_name')
    throw error
  }
}

/**
 * Registers this device for push messages if the user has a different account in the entity they have switched to. This
 * has to wait for the reload, which would cut the requests off.
 */
export async function registerAfterSwitch(onPhone: boolean): Promise<void> {
  if (!sessionStorage.getItem(UNREGISTERED)) return
  sessionStorage.removeItem(UNREGISTERED)
  const { registerDevice } = await import('../push/push')
  await registerDevice(onPhone)
}

/** Whether the user has several entities and has not chosen one yet. */
export const mustChooseEntity = () => !session.number('ENTITY_ID') && session.list('entitydata').length > 1
