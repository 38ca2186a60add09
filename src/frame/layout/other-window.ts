import { onBeforeUnmount, onMounted, ref } from 'vue'
import { session } from '../session'

const whoAndWhere = () => session.text('TOKEN') + session.text('ENTITY_ID')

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
  return changed
}
