import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { backTo } from '@/kit/lists/visit-state'
import { global_push_toast } from '@/kit/messages/toast'

/** Provides `goback`, which returns to the list of buildings and shows a message if something was changed. */
export function useReturnToBuildings() {
  const router = useRouter()
  const changes_made = ref(false)

  async function goback() {
    // The user may stay on the page to save other changes.
    if (!(await router.push(backTo('/building'))) && changes_made.value)
      global_push_toast('success', 'Changes made successfully')
  }
  return { changes_made, goback }
}
