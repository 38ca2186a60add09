import { FinalError, TellingError } from '@/kit/requests/save-failure'
import { resumable, stopMessage, type Step } from '@/kit/requests/chain'
import { useWriting } from '@/kit/requests/writing'
import type { Action } from './offered-actions'
import type { TicketWork } from './use-ticket'

/**
 * Carries out what the user does with a ticket. It is read anew before the first try, since a colleague may have gone on
 * with it; further tries go on where the last one has stopped.
 */
export function useDeeds(work: TicketWork) {
  const begun = new Map<string, ReturnType<typeof resumable>>()
  const { busy, write } = useWriting('Service ticket')

  /** Answers whether all is stored. */
  const take = (action: Action | 'CONFIRM', steps: () => readonly Step[]) =>
    write(async () => {
      let chain = begun.get(action)
      if (!chain) {
        await work.read()
        const status = work.whole?.tkt_status
        const isOffered =
          action === 'CONFIRM' ? status === 'Awaiting response' : work.actions.includes(action)
        if (!isOffered) throw new FinalError(`Somebody has gone on with this ticket. It is "${status}" now.`)
        begun.set(action, (chain = resumable(steps())))
      }
      const stop = await chain.run()
      if (stop) throw new TellingError(stopMessage(stop))
      begun.delete(action)
    })

  return { busy, take }
}

export type Deeds = ReturnType<typeof useDeeds>
