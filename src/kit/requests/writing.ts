import { ref } from 'vue'
import { formErrors } from '../messages/toast'
import { logFailure } from './log'
import { reasonOf, saveFailure } from './save-failure'

/**
 * What a screen writes: it is `busy` meanwhile, a second press does nothing, and a failure is told until the next try.
 * The log knows the deed by its name.
 */
export function useWriting(name: string) {
  const busy = ref(false)
  const errors = formErrors()

  /** Answers whether it is done. What the failure means to the user stands before its reason. */
  async function write(run: () => unknown, failure = ''): Promise<boolean> {
    if (busy.value) return false
    busy.value = true
    errors.takeBack()
    try {
      await run()
      return true
    } catch (error) {
      logFailure(name, error)
      errors.tell(failure ? `${failure} ${reasonOf(error)}` : saveFailure(error))
      return false
    } finally {
      busy.value = false
    }
  }
  return { busy, write }
}
