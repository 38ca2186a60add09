import { useRouter } from 'vue-router'
import { dropChanges, mayLeave } from '@/kit/forms/leaving'
import { toasts } from '@/kit/messages/toast'
import { session } from '../session/session'

/** Returns a function that clears the session and all messages, and opens the sign-in page. */
export function useSignOut() {
  const router = useRouter()
  return async () => {
    if (!(await mayLeave())) return
    dropChanges()
    session.empty()
    toasts.splice(0)
    void router.push('/login')
  }
}
