import { session } from '@/frame/session/session'
import { askBeforeLeaving } from '@/kit/forms/leaving'
import { rescueEntries } from '@/kit/forms/rescued-entries'

/**
 * Keeps the description of a new ticket if a phone reloads the page, for example to take a photo. Call
 * `settle` before leaving the form, or it asks about a restored description.
 */
export function rescueDescription(form: { description: string }) {
  const name = `${session.text('USER_ID')} new ticket`
  const { lost } = rescueEntries(name, () => form.description || undefined)
  if (lost) form.description = lost.entries
  let isRestored = Boolean(lost)
  askBeforeLeaving(() => isRestored)
  return { note: lost?.note, settle: () => void (isRestored = false) }
}
