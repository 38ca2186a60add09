import { onScopeDispose } from 'vue'
import { isTouch } from '../look/touch'
import { copyOf } from '../values/copy-of'
import { dayjs } from '../values/dates'

const PREFIX = 'rescued_'

interface Rescued<Entries> {
  /** When the entries were written, as "2026-12-30 14:05". */
  at: string
  entries: Entries
}

/** Entries that a form had before its page was reloaded. */
export interface Lost<Entries> {
  entries: Entries
  /** "Restored from 14:05, not saved yet" */
  note: string
}

/** What was typed a day ago is no longer what the user is working on. */
const LONGEST = 12

const MOMENT = 'YYYY-MM-DD HH:mm'

/**
 * Keeps the entries of a form in case a phone reloads the page while it is in the background, for example
 * because the user takes a photo. They are written when the page is hidden, and deleted when it is shown
 * again or the form closes. So anything found when a form opens was lost: `lost` contains it, and a note to
 * be shown beside it.
 *
 * `name` has to contain the user and the record. `entries` returns undefined if there is nothing to keep.
 */
export function rescueEntries<Entries>(name: string, entries: () => Entries | undefined) {
  const key = PREFIX + name
  // A computer may show the same form in several tabs. A phone may lose `sessionStorage` with the page.
  const storage = isTouch() ? localStorage : sessionStorage
  const lost = readLost<Entries>(storage.getItem(key))
  const forget = () => storage.removeItem(key)

  function keep() {
    if (document.visibilityState === 'visible') return forget()
    const held = entries()
    if (held === undefined) return forget()
    try {
      const rescued: Rescued<Entries> = { at: dayjs().format(MOMENT), entries: copyOf(held) }
      storage.setItem(key, JSON.stringify(rescued))
    } catch {
      // The storage is full. The entries are still in the form.
    }
  }
  forget()
  document.addEventListener('visibilitychange', keep)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', keep)
    forget()
  })
  return { lost }
}

function readLost<Entries>(stored: string | null): Lost<Entries> | undefined {
  try {
    const rescued = JSON.parse(stored ?? 'null') as Rescued<Entries> | null
    if (!rescued || dayjs().diff(dayjs(rescued.at), 'hour') >= LONGEST) return undefined
    return { entries: rescued.entries, note: `Restored from ${rescued.at.slice(-5)}, not saved yet` }
  } catch {
    return undefined
  }
}
