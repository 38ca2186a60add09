import { onBeforeUnmount, onMounted } from 'vue'
import { askBeforeLeaving, leaveSavedForm, isInDialog } from './leaving'

/** What people do to a page, each noticed before the page reacts to it. */
const EVENTS = ['pointerdown', 'keydown', 'click', 'input', 'drop']

/**
 * Tells whether the values of a form differ from those with which it opened. What a form fills in by itself belongs to
 * its opening: that ends with the first thing its user does once it `isReady`.
 */
export function useChanges(values: () => unknown, isReady: () => boolean) {
  let opened: string | null = null

  const open = () => {
    if (isReady()) opened ??= fingerprint(values())
  }
  onMounted(() => EVENTS.forEach((event) => window.addEventListener(event, open, true)))
  onBeforeUnmount(() => EVENTS.forEach((event) => window.removeEventListener(event, open, true)))

  return {
    isChanged: () => opened !== null && opened !== fingerprint(values()),
    /** What the form holds is stored, or given up by its user: it opens anew. */
    settle: () => void (opened = null),
  }
}

/** Asks before a form is left that holds something else than when it opened. */
export function useUnsaved(values: () => unknown, isReady: () => boolean = () => true) {
  const { isChanged, settle } = useChanges(values, isReady)
  askBeforeLeaving(isChanged)
  const endsPage = !isInDialog()
  let isGone = false
  onBeforeUnmount(() => (isGone = true))

  /** Ends the form and goes on, unless its user has gone elsewhere in the meantime. */
  function leave(goOn: () => unknown) {
    if (isGone) return
    settle()
    leaveSavedForm(goOn, endsPage)
  }

  return { isChanged, settle, leave }
}

/**
 * One text for all values that mean the same to their user: empty fields do not count, nor do empty lines behind the
 * last filled one, and "2" is 2.
 */
export const fingerprint = (values: unknown) => JSON.stringify(filled(values)) ?? ''

function filled(value: unknown): unknown {
  if (value === null || value === undefined || value === '' || value === false) return undefined
  if (value instanceof File) return [value.name, value.size, value.lastModified].join()
  if (value instanceof Date || typeof value !== 'object') return String(value)
  if (Array.isArray(value)) {
    const lines = value.map(filled)
    const last = lines.findLastIndex((line) => line !== undefined)
    return last < 0 ? undefined : lines.slice(0, last + 1)
  }
  const parts = Object.entries(value)
    .map(([key, part]) => [key, filled(part)])
    .filter(([, part]) => part !== undefined)
  return parts.length === 0 ? undefined : Object.fromEntries(parts)
}
