import { ref } from 'vue'
import { useUnsaved } from '@/kit/forms/unsaved'
import { wasRefused } from '@/kit/requests/refusals'
import { saveFailure } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'

/**
 * Saves policies that take the place of others. Those can have ended already when it fails, also where only an answer was
 * lost: then the user is told and not let go unasked, and the next try begins anew.
 */
export function useReplacement(typed: () => unknown, whenLost = () => {}, isReady = () => true) {
  /** What has become of the earlier policies. */
  const fate = ref<'' | 'may have ended' | 'have ended'>('')
  const { settle } = useUnsaved(() => [typed(), fate.value], isReady)
  const { busy: saving, write } = useWriting('Incentive policies')
  const saved = ref('')

  /** `save` says when the earlier policies have ended. */
  const replace = (save: (ended: () => void) => Promise<unknown>) =>
    write(async () => {
      await save(() => (fate.value = 'have ended'))
      fate.value = ''
      settle()
      saved.value = 'Saved Successfully!'
    }, sayFailure)

  function sayFailure(error: unknown) {
    if (!wasRefused(error)) fate.value ||= 'may have ended'
    if (!fate.value) return saveFailure(error)
    whenLost()
    return `${saveFailure(error)} The previous policies ${fate.value}.`
  }
  return { saving, saved, replace }
}
