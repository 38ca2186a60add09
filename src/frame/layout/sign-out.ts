import { useRouter } from 'vue-router'
import { dropChanges, mayLeave } from '@/kit/forms/leaving'
import { toasts } from '@/kit/messages/toast'
import { session } from '../session/session'

/** Forgets the session, and what was said in it, and leads to the sign-in page. */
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
