import { onBeforeUnmount, onMounted, ref } from 'vue'
import { reloadPage } from '@/kit/forms/leaving'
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

  const user = session.text('USER_EMAIL')
  /** Checks a page restored from the back/forward cache. Reloads it if its user is no longer signed in. */
  function checkRestored({ persisted }: PageTransitionEvent) {
    if (!persisted) return
    if (session.text('TOKEN') && session.text('USER_EMAIL') === user) compare()
    else reloadPage()
  }

  onMounted(() => {
    // Browsers send this event only to the other windows.
    window.addEventListener('storage', compare)
    window.addEventListener('pageshow', checkRestored)
  })
  onBeforeUnmount(() => {
    window.removeEventListener('storage', compare)
    window.removeEventListener('pageshow', checkRestored)
  })
  return { changed, compare }
}
