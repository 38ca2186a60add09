import { resumable, type Step } from '@/kit/requests/chain'
import { allTaken } from '@/kit/requests/halfway'
import { logFailure } from '@/kit/requests/log'
import { FinalError } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'
import type { Action } from './offered-actions'
import type { TicketWork } from './use-ticket'

/** What a deed writes, with the entries of the moment at which it is sent. */
type Steps<Entries> = (work: TicketWork, entries: () => Entries) => readonly Step[]

/** What can be done: the actions that are offered, the report that the lift is elsewhere, and the customer's word. */
type Deed = Action | 'SITE MISMATCH' | 'CONFIRM'

/**
 * Carries out what the user does with a ticket. It is read anew before the first try, since a colleague may have gone on
 * with it; further tries go on where the last one has stopped, with what is entered by then.
 */
export function useDeeds(work: TicketWork) {
  const begun = new Map<Deed, ReturnType<typeof resumable>>()
  /** The entries of each deed as its form holds them now; that may have been closed and opened since the last try. */
  const entered = new Map<Deed, () => unknown>()
  const { busy, write } = useWriting('Service ticket')

  const isOffered = (deed: Deed) =>
    deed === 'CONFIRM'
      ? work.whole?.tkt_status === 'Awaiting response'
      : work.actions.includes(deed === 'SITE MISMATCH' ? 'START' : deed)

  /** Answers whether all is stored. */
  const take = <Entries>(deed: Deed, steps: Steps<Entries>, entries: () => Entries) =>
    write(async () => {
      entered.set(deed, entries)
      let chain = begun.get(deed)
      if (!chain) {
        await work.read().catch((error) => logFailure('Second look at a ticket', error))
        if (!isOffered(deed))
          throw new FinalError(
            `Somebody has gone on with this ticket. It is "${work.whole?.tkt_status}" now.`,
          )
        chain = resumable(steps(work, () => entered.get(deed)!() as Entries))
        begun.set(deed, chain)
      }
      await allTaken(chain.run())
      begun.delete(deed)
    })

  return {
    busy,
    take,
    /** Whether a try was stopped half-way: what its first step has stored is not asked for again. */
    hasBegun: (deed: Deed) => begun.get(deed)?.hasBegun ?? false,
  }
}

export type Deeds = ReturnType<typeof useDeeds>
