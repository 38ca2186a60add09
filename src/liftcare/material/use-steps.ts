import { resumable, type Step } from '@/kit/requests/chain'

/** Runs the steps of a form. After a failure, `write` continues with the step that failed. */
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
