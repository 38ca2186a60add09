import { onBeforeUnmount, onMounted, ref } from 'vue'
import { session } from '../session/session'

/**
 * Returns the user and entity of the session. The token is left out, because it changes when the same user
 * signs in again.
 */
const whoAndWhere = () =>
  session.text('TOKEN') &&
  [session.text('domain'), session.text('USER_EMAIL'), session.text('ENTITY_ID')].join()

/**
 * Watches whether the user signs out or switches the entity in another window. All windows share the session,
 * so anything saved here would end up there.
 */
export function useOtherWindow() {
  const atStart = whoAndWhere()
  const changed = ref(false)
  const compare = () => (changed.value = whoAndWhere() !== atStart)
  // Browsers send this event only to the other windows.
  onMounted(() => window.addEventListener('storage', compare))
  onBeforeUnmount(() => window.removeEventListener('storage', compare))
  return { changed, compare }
}
