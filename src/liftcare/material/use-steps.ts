import { resumable, stopMessage, type Step } from '@/kit/requests/chain'
import { TellingError } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'

/** Steps behind one button: pressed again, it goes on where they have stopped. Answers whether all is stored. */
export function useSteps(name: string, steps: () => readonly Step[]) {
  let chain: ReturnType<typeof resumable> | undefined
  const { busy, write } = useWriting(name)
  const take = () =>
    write(async () => {
      chain ??= resumable(steps())
      const stop = await chain.run()
      if (stop) throw new TellingError(stopMessage(stop))
    })
  return { busy, take }
}
