import { ref } from 'vue'
import { useUnsaved } from '@/kit/forms/unsaved'
import { wasRejected } from '@/kit/requests/rejections'
import { saveFailure } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'

/**
 * Saves policies that replace others. If this fails, the previous policies may already have ended. The user
 * then sees a message and is asked before leaving. The next attempt starts again.
 */
export function useReplacement(typed: () => unknown, whenLost = () => {}, isReady = () => true) {
  /** What a failed save has done to the previous policies. Empty if nothing. */
  const effectOnPreviousPolicies = ref<'' | 'may have ended' | 'have ended'>('')
  const { settle } = useUnsaved(() => [typed(), effectOnPreviousPolicies.value], isReady)
  const { busy: saving, write } = useWriting('Incentive policies')
  const saved = ref('')

  /** Runs `save`, which has to call `ended` as soon as the previous policies have ended. */
  const replace = (save: (ended: () => void) => Promise<unknown>) =>
    write(async () => {
      await save(() => (effectOnPreviousPolicies.value = 'have ended'))
      effectOnPreviousPolicies.value = ''
      settle()
      saved.value = 'Saved Successfully!'
    }, sayFailure)

  function sayFailure(error: unknown) {
    if (!wasRejected(error)) effectOnPreviousPolicies.value ||= 'may have ended'
    if (!effectOnPreviousPolicies.value) return saveFailure(error)
    whenLost()
    return `${saveFailure(error)} The previous policies ${effectOnPreviousPolicies.value}.`
  }
  return { saving, saved, replace }
}
