import { global_push_toast } from '../messages/toast'
import { logFailure } from './log'
import { reasonOf } from './save-failure'

/** One of several steps that build on each other. */
export interface Step {
  /** What its failure means for the user: "The task is closed, but its next date is missing." */
  failure: string
  run(): unknown
}

/**
 * Takes one step after the other. When one fails, the user is told what that means and can go on from there: what has
 * succeeded is never done again. Answers whether all steps have been taken; the rest may still follow later.
 */
export async function runChain(steps: readonly Step[]): Promise<boolean> {
  for (const [index, { failure, run }] of steps.entries()) {
    try {
      await run()
    } catch (error) {
      logFailure(failure, error)
      const goOn = () => void runChain(steps.slice(index))
      global_push_toast('error', `${failure} ${reasonOf(error)}`, { name: 'Try again', run: goOn })
      return false
    }
  }
  return true
}
