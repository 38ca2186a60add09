import { ref } from 'vue'
import { useUnsaved } from '@/kit/forms/unsaved'
import { saveFailure } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'

/**
 * Saves policies that take the place of others. Those may have ended already when a later step fails: then the user is
 * told and not let go unasked, and the next try begins anew.
 */
export function useReplacement(typed: () => unknown, whenLost = () => {}, isReady = () => true) {
  const hasEnded = ref(false)
  const { settle } = useUnsaved(() => [typed(), hasEnded.value], isReady)
  const { busy: saving, write } = useWriting('Incentive policies')
  const saved = ref('')

  /** `save` says when the earlier policies have ended. */
  const replace = (save: (ended: () => void) => Promise<unknown>) =>
    write(async () => {
      await save(() => (hasEnded.value = true))
      hasEnded.value = false
      settle()
      saved.value = 'Saved Successfully!'
    }, sayFailure)

  function sayFailure(error: unknown) {
    if (!hasEnded.value) return saveFailure(error)
    whenLost()
    return `${saveFailure(error)} The earlier policies have ended already.`
  }
  return { saving, saved, replace }
}
