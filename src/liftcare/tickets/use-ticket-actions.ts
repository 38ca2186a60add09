import { resumable, type Step } from '@/kit/requests/chain'
import { logFailure } from '@/kit/requests/log'
import { FinalError } from '@/kit/requests/save-failure'
import { useWriting } from '@/kit/requests/writing'
import type { Action } from './offered-actions'
import type { TicketWork } from './use-ticket'

/** Returns the steps of an action. They use the entries at the time they are sent. */
type Steps<Entries> = (work: TicketWork, entries: () => Entries) => readonly Step[]

/** The offered actions, the report of a wrong location, and the customer's confirmation. */
type TicketAction = Action | 'SITE MISMATCH' | 'CONFIRM'

/**
 * Runs the actions on a ticket. The ticket is reloaded before the first attempt, because a colleague may have
 * changed it. A retry continues after the last successful step, with the current entries.
 */
export function useTicketActions(work: TicketWork) {
  const begun = new Map<TicketAction, ReturnType<typeof resumable>>()
  /** Returns the current entries of each action. The form may have been reopened since the last attempt. */
  const entered = new Map<TicketAction, () => unknown>()
  const { busy, write } = useWriting('Service ticket')

  const isOffered = (action: TicketAction) =>
    action === 'CONFIRM'
      ? work.whole?.tkt_status === 'Awaiting response'
      : work.actions.includes(action === 'SITE MISMATCH' ? 'START' : action)

  /** Runs an action and returns whether everything was saved. `settled` waits for entries still loading. */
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
    /** Whether an attempt stopped halfway, and has or may have saved something that cannot be changed. */
    isBound: (action: TicketAction) => begun.get(action)?.isBound ?? false,
  }
}

export type TicketActions = ReturnType<typeof useTicketActions>
