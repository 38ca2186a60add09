import { reactive } from 'vue'
import { logFailure } from './log'
import { isNotFound } from './rejections'

/** Data that must be loaded before anything can be saved, so that missing data is never taken for empty. */
export interface NeededRead {
  state: 'running' | 'failed' | 'done'
  /** Whether the server has answered 404. Trying again does not help then. */
  isMissing?: boolean
  /** Loads the data again. */
  again(): Promise<void>
}

/** Starts loading immediately. `read` puts the data where the screen needs it. */
export function neededRead(read: () => Promise<unknown>): NeededRead {
  const needed: NeededRead = reactive({ state: 'running', again })

  async function again() {
    needed.state = 'running'
    needed.isMissing = false
    try {
      await read()
      needed.state = 'done'
    } catch (error) {
      logFailure('Needed read', error)
      needed.isMissing = isNotFound(error)
      needed.state = 'failed'
    }
  }

  again()
  return needed
}
