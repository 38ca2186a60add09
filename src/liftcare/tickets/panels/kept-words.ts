import { onScopeDispose } from 'vue'
import { rescueEntries, type Lost } from '@/kit/forms/rescued-entries'
import type { TicketWork } from '../use-ticket'

export type KeptWords = ReturnType<typeof keepWords>

/**
 * Keeps what is typed in the open action of a ticket, in case a phone reloads the page. Files, dates and
 * times are not kept.
 */
export function keepWords({ id, userId }: Pick<TicketWork, 'id' | 'userId'>) {
  let open: { action: string; read(): object } | undefined
  let lost: Lost<{ action: string; words: object }> | undefined = rescueEntries(
    `${userId} ticket ${id}`,
    () => {
      const words = open?.read()
      return words && Object.values(words).some(Boolean) ? { action: open!.action, words } : undefined
    },
  ).lost

  return {
    /** The action that was open when the page was reloaded. */
    lostAction: lost?.entries.action,
    /** Begins to keep the words of an action, and returns those that were lost, but only once. */
    hold<Words extends object>(action: string, read: () => Words) {
      const found = lost?.entries.action === action ? lost : undefined
      if (found) lost = undefined
      const own = { action, read }
      open = own
      onScopeDispose(() => {
        if (open === own) open = undefined
      })
      return found && { words: found.entries.words as Partial<Words>, note: found.note }
    },
  }
}
