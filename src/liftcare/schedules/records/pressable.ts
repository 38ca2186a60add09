import { resumable, stopMessage, type Step } from '@/kit/requests/chain'
import { HalfwayError } from '@/kit/requests/save-failure'

/** Takes the steps that are due, and says which of them has failed. */
export function pressable(steps: readonly Step[]) {
  const chain = resumable(steps)
  return async () => {
    const stop = await chain.run()
    if (stop) throw new HalfwayError(stopMessage(stop))
  }
}
