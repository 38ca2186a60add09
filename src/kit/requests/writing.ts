import { ref, toValue, type MaybeRefOrGetter } from 'vue'
import { formErrors } from '../messages/toast'
import { logFailure } from './log'
import { saveFailure, withReason } from './save-failure'

/**
 * What a failure means to the user, shown before its reason. A function returns the whole message, or nothing
 * if it is shown elsewhere, such as in a dialog.
 */
type Failure = string | ((error: unknown) => string | undefined)

/**
 * Runs the actions of a screen that save something. While an action is running, `busy` is true and a second
 * press does nothing. If the action fails, a message is shown until the next attempt. The name is used in the
 * log. With `tell`, the screen can show other problems in the same place.
 */
export function useWriting(name: MaybeRefOrGetter<string>) {
  const busy = ref(false)
  const { tell, takeBack } = formErrors()

  /** Returns whether the action has succeeded. */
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
  return failure ? withReason(failure, error) : saveFailure(error)
}
