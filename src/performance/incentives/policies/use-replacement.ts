import { ref } from 'vue'
import { useUnsaved } from '@/kit/forms/unsaved'
import { formErrors } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { saveFailure } from '@/kit/requests/save-failure'
import type { Policy } from './policy-row'
import { endPolicies } from './save-policies'

/**
 * Saves what a dialog puts in the place of policies. They have ended already when storing the new ones fails: then nobody
 * leaves the dialog unasked, and the next try begins anew. `whenLost` hears that nothing has taken their place yet.
 */
export function useReplacement(replaced: readonly Policy[], typed: () => unknown, whenLost: () => void) {
  const hasEnded = ref(false)
  const { settle } = useUnsaved(() => [typed(), hasEnded.value])
  const saving = ref(false)
  const saved = ref('')
  const errors = formErrors()

  async function replace(store: () => Promise<unknown>) {
    if (saving.value) return
    errors.takeBack()
    saving.value = true
    try {
      await endPolicies(replaced.map(({ id }) => id))
      hasEnded.value = true
      await store()
      settle()
      saved.value = 'Saved Successfully!'
    } catch (error) {
      logFailure('Incentive policies', error)
      const lost = hasEnded.value ? ' The earlier policies have ended already.' : ''
      errors.tell(saveFailure(error) + lost)
      if (hasEnded.value) whenLost()
    } finally {
      saving.value = false
    }
  }
  return { saving, saved, replace }
}
