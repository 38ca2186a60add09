import { resumable, stopMessage, type Step } from '@/kit/requests/chain'
import { HalfwayError } from '@/kit/requests/save-failure'

/** Steps behind the button of a form: pressed again, it goes on where they have stopped. */
export function useSteps(steps: () => readonly Step[]) {
  let chain: ReturnType<typeof resumable> | undefined
  let isDone = false
  return {
    async write() {
      chain ??= resumable(steps())
      const stop = await chain.run()
      if (stop) throw new HalfwayError(stopMessage(stop))
      isDone = true
    },
    isHalfStored: () => !isDone && Boolean(chain?.hasBegun),
  }
}
