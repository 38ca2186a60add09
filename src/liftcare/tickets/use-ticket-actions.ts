import { resumable, type Step } from '@/kit/requests/chain'
import { logFailure } from '@/kit/requests/log'
import { FinalError } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'
import type { Action } from './offered-actions'
import type { TicketWork } from './use-ticket'

/** What an action writes, with the entries of the moment at which it is sent. */
type Steps<Entries> = (work: TicketWork, entries: () => Entries) => readonly Step[]

/** What can be done: the actions that are offered, the report that the lift is elsewhere, and the customer's word. */
type TicketAction = Action | 'SITE MISMATCH' | 'CONFIRM'

/**
 * Carries out what the user does with a ticket. It is read anew before the first try, since a colleague may have gone on
 * with it; further tries go on where the last one has stopped, with what is entered by then.
 */
export function useTicketActions(work: TicketWork) {
  const begun = new Map<TicketAction, ReturnType<typeof resumable>>()
  /** The entries of each action as its form holds them now; that may have been closed and opened since the last try. */
  const entered = new Map<TicketAction, () => unknown>()
  const { busy, write } = useWriting('Service ticket')

  const isOffered = (action: TicketAction) =>
    action === 'CONFIRM'
      ? work.whole?.tkt_status === 'Awaiting response'
      : work.actions.includes(action === 'SITE MISMATCH' ? 'START' : action)

  /** Answers whether all is stored. Entries that are still being read are waited for by `settled`. */
  const take = <Entries>(
    action: TicketAction,
    steps: Steps<Entries>,
    entries: () => Entries,
    settled?: () => Promise<void>,
  ) =>
    write(async () => {
      await settled?.()
      entered.set(action, entries)
      let chain = begun.get(action)
      if (!chain) {
        await work.read().catch((error) => logFailure('Second look at a ticket', error))
        if (!isOffered(action))
          throw new FinalError(
            `This ticket has changed in the meantime. Its status is now "${work.whole?.tkt_status ?? work.known.ticket?.status}".`,
          )
        chain = resumable(steps(work, () => entered.get(action)!() as Entries))
        begun.set(action, chain)
      }
      await chain.press()
      begun.delete(action)
    })

  return {
    busy,
    take,
    /** Whether a try was stopped half-way that has stored, or perhaps, what cannot be changed. */
    isBound: (action: TicketAction) => begun.get(action)?.isBound ?? false,
  }
}

export type TicketActions = ReturnType<typeof useTicketActions>
