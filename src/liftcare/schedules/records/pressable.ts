import { resumable, type Step } from '@/kit/requests/chain'
import { allTaken } from '@/kit/requests/halfway'

/**
 * Returns a function that runs the steps still to be done. If one fails, it throws an error that says which.
 */
export function pressable(steps: readonly Step[]) {
  const chain = resumable(steps)
  return () => allTaken(chain.run())
}
