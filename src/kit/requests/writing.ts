import { ref, toValue, type MaybeRefOrGetter } from 'vue'
import { formErrors } from '../messages/toast'
import { logFailure } from './log'
import { reasonOf, saveFailure } from './save-failure'

/**
 * What a failure means to the user, which stands before its reason; or all that is said of it, and nothing when it has
 * been told elsewhere, such as in a dialog.
 */
type Failure = string | ((error: unknown) => string | undefined)

/**
 * What a screen writes: it is `busy` meanwhile, a second press does nothing, and a failure is told until the next try.
 * The log knows the action by its name. What else is in its way the screen can `tell` in the same place.
 */
export function useWriting(name: MaybeRefOrGetter<string>) {
  const busy = ref(false)
  const { tell, takeBack } = formErrors()

  /** Answers whether it is done. */
  async function write(run: () => unknown, failure: Failure = ''): Promise<boolean> {
    if (busy.value) return false
    busy.value = true
    takeBack()
    try {
      await run()
      return true
    } catch (error) {
      logFailure(toValue(name), error)
      const message = messageOf(error, failure)
      if (message) tell(message)
      return false
    } finally {
      busy.value = false
    }
  }
  return { busy, write, tell, takeBack }
}

function messageOf(error: unknown, failure: Failure) {
  if (typeof failure === 'function') return failure(error)
  return failure ? `${failure} ${reasonOf(error)}` : saveFailure(error)
}
