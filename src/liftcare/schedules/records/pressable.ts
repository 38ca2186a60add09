import { resumable, type Step } from '@/kit/requests/chain'
import { allTaken } from '@/kit/requests/halfway'

/** Takes the steps that are due, and says which of them has failed. */
export function pressable(steps: readonly Step[]) {
  const chain = resumable(steps)
  return () => allTaken(chain.run())
}
