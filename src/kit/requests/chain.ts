import { dropToast, global_push_toast, type Toast } from '../messages/toast'
import { logFailure } from './log'
import { reasonOf } from './save-failure'

/** One of several steps that build on each other. */
export interface Step {
  /** What its failure means for the user: "The task is closed, but its next date is missing." */
  failure: string
  run(): unknown
}

/** Offers to go on, by what they are about. */
const offers = new Map<string, Toast>()

/**
 * Takes one step after the other. When one fails, the user is told what that means and can go on from there: what has
 * succeeded is never done again. Answers whether all steps have been taken; the rest may still follow later.
 * Whoever begins anew with the same record, its address in `about`, does not go on with the earlier try as well.
 */
export async function runChain(steps: readonly Step[], about?: string): Promise<boolean> {
  if (about) dropToast(offers.get(about))
  for (const [index, { failure, run }] of steps.entries()) {
    try {
      await run()
    } catch (error) {
      logFailure(failure, error)
      const goOn = () => void runChain(steps.slice(index), about)
      const action = { name: 'Try again', run: goOn }
      const offer = global_push_toast('error', `${failure} ${reasonOf(error)}`, action)
      if (about) offers.set(about, offer)
      return false
    }
  }
  return true
}
