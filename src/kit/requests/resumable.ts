import type { Step } from './chain'
import { logFailure } from './log'

/** Why steps that build on each other have stopped. */
export interface Stop {
  failure: string
  error: unknown
}

/**
 * Steps that are taken when their user presses a button, and go on from the one that failed when it is pressed again.
 * Answers what has stopped them, or nothing once all have been taken.
 */
export function resumable(steps: readonly Step[]) {
  let taken = 0
  return {
    /** Whether something has been stored already. */
    get hasBegun() {
      return taken > 0
    },
    async run(): Promise<Stop | null> {
      for (const { failure, run } of steps.slice(taken)) {
        try {
          await run()
          taken++
        } catch (error) {
          logFailure(failure, error)
          return { failure, error }
        }
      }
      return null
    },
  }
}
