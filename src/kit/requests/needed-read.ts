import { reactive } from 'vue'
import { logFailure } from './log'

/** What must have been read before anything can be saved: "not read" is not "empty". */
export interface NeededRead {
  state: 'running' | 'failed' | 'done'
  /** Reads once more. */
  again(): Promise<void>
}

/** Reads at once; the function puts the answer where the screen needs it. */
export function neededRead(read: () => Promise<unknown>): NeededRead {
  const needed: NeededRead = reactive({ state: 'running', again })

  async function again() {
    needed.state = 'running'
    try {
      await read()
      needed.state = 'done'
    } catch (error) {
      logFailure('Needed read', error)
      needed.state = 'failed'
    }
  }

  again()
  return needed
}
