import { onBeforeUnmount, onMounted } from 'vue'
import { askBeforeLeaving, isInDialog, isPageEnding, leaveSavedForm } from './leaving'

/**
 * User actions that end the opening of a form. Each is caught before the page reacts to it. `pointerdown` is not among
 * them: the second click of a double-click would count, of which `ignoreSecondClicks` only stops the `mousedown`.
 */
const EVENTS = ['mousedown', 'touchstart', 'keydown', 'click', 'input', 'drop']

/**
 * Tracks whether the values of a form have changed since it opened. Values that the form fills in by itself
 * do not count: the comparison starts with the user's first action once the form `isReady`.
 */
export function useChanges(values: () => unknown, isReady: () => boolean) {
  let opened: string | null = null

  const open = (event: Event) => {
    // A key that is still held down from before has opened the form.
    if (event instanceof KeyboardEvent && event.repeat) return
    if (isReady()) opened ??= fingerprint(values())
  }
  onMounted(() => EVENTS.forEach((event) => window.addEventListener(event, open, true)))
  onBeforeUnmount(() => EVENTS.forEach((event) => window.removeEventListener(event, open, true)))

  return {
    isChanged: () => opened !== null && opened !== fingerprint(values()),
    /** Treats the current values as saved or discarded, and starts the comparison again. */
    settle: () => void (opened = null),
  }
}

/** Asks before the user leaves a form with unsaved changes. */
export function useUnsaved(values: () => unknown, isReady: () => boolean = () => true) {
  const { isChanged, settle } = useChanges(values, isReady)
  const endsPage = !isInDialog()
  /** Whether the form was saved to end its page. Changes made while the next page is loading do not count. */
  let isOver = false
  askBeforeLeaving(() => !(isOver && isPageEnding()) && isChanged())
  let isGone = false
  onBeforeUnmount(() => (isGone = true))

  /** Ends the form and continues, unless the user has left in the meantime. */
  function leave(goOn: () => unknown) {
    if (isGone) return
    settle()
    isOver = endsPage
    leaveSavedForm(goOn, endsPage)
  }

  return { isChanged, settle, leave }
}

/**
 * Returns the same text for values that mean the same to the user. Empty fields, false and empty rows at the
 * end of a list do not count, and "2" equals 2.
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
