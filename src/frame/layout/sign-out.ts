import { useRouter } from 'vue-router'
import { session } from '../session'

/** Forgets the session and leads to the sign-in page. */
export function useSignOut() {
  const router = useRouter()
  return () => {
    session.empty()
    void router.push('/login')
  }
}
