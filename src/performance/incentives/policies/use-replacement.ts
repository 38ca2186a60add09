import { ref } from 'vue'
import { useUnsaved } from '@/kit/forms/unsaved'
import { formErrors } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { saveFailure } from '@/kit/requests/save-failure'

/**
 * Saves policies that take the place of others. Those may have ended already when a later step fails: then the user is
 * told and not let go unasked, and the next try begins anew.
 */
export function useReplacement(typed: () => unknown, whenLost = () => {}, isReady = () => true) {
  const hasEnded = ref(false)
  const { settle } = useUnsaved(() => [typed(), hasEnded.value], isReady)
  const saving = ref(false)
  const saved = ref('')
  const errors = formErrors()

  /** `save` says when the earlier policies have ended. */
  async function replace(save: (ended: () => void) => Promise<unknown>) {
    if (saving.value) return
    errors.takeBack()
    saving.value = true
    try {
      await save(() => (hasEnded.value = true))
      hasEnded.value = false
      settle()
      saved.value = 'Saved Successfully!'
    } catch (error) {
      logFailure('Incentive policies', error)
      errors.tell(saveFailure(error) + (hasEnded.value ? ' The earlier policies have ended already.' : ''))
      if (hasEnded.value) whenLost()
    } finally {
      saving.value = false
    }
  }
  return { saving, saved, replace }
}
