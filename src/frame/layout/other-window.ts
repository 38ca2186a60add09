import { onBeforeUnmount, onMounted, ref } from 'vue'
import { session } from '../session/session'

/** Who is signed in, and where; the token may be a new one. */
const whoAndWhere = () =>
  session.text('TOKEN') &&
  [session.text('domain'), session.text('USER_EMAIL'), session.text('ENTITY_ID')].join()

/**
 * Whether the user has signed out or gone to another entity in another window. All windows share the session, so
 * what is saved here would end up there.
 */
export function useOtherWindow() {
  const atStart = whoAndWhere()
  const changed = ref(false)
  const compare = () => (changed.value = whoAndWhere() !== atStart)
  // The browser tells a window only what others have stored.
  onMounted(() => window.addEventListener('storage', compare))
  onBeforeUnmount(() => window.removeEventListener('storage', compare))
  return { changed, compare }
}
