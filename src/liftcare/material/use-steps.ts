import { resumable, type Step } from '@/kit/requests/chain'

/** Steps behind the button of a form: pressed again, it goes on where they have stopped. */
export function useSteps(steps: () => readonly Step[]) {
  let chain: ReturnType<typeof resumable> | undefined
  let isDone = false
  return {
    async write() {
      chain ??= resumable(steps())
      await chain.press()
      isDone = true
    },
    isHalfStored: () => !isDone && Boolean(chain?.hasBegun),
  }
}
