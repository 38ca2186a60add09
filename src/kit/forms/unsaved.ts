import { onBeforeUnmount, onMounted } from 'vue'
import { askBeforeLeaving, letGo } from './leaving'

/** What people do to a page, each noticed before the page reacts to it. */
const DEEDS = ['pointerdown', 'keydown', 'click', 'input', 'drop']

/**
 * Asks before a form is left whose values differ from those with which it opened. What a form fills in by itself
 * belongs to its opening: that ends with the first thing its user does once it `isReady`.
 */
export function useUnsaved(values: () => unknown, isReady: () => boolean = () => true) {
  let opened: string | null = null
  let isGone = false

  const open = () => {
    if (isReady()) opened ??= essence(values())
  }
  onMounted(() => DEEDS.forEach((deed) => window.addEventListener(deed, open, true)))
  onBeforeUnmount(() => {
    isGone = true
    DEEDS.forEach((deed) => window.removeEventListener(deed, open, true))
  })
  askBeforeLeaving(() => opened !== null && opened !== essence(values()))

  /** What the form holds is stored, or given up by its user: it opens anew. */
  const settle = () => void (opened = null)

  /** Ends the form and goes on, unless its user has gone elsewhere in the meantime. */
  function leave(goOn: () => unknown) {
    if (isGone) return
    settle()
    if (!letGo()) goOn()
  }

  return { settle, leave }
}

/** One text for all values that mean the same to their user: empty fields and lines do not count, "2" is 2. */
export const essence = (values: unknown) => JSON.stringify(filled(values)) ?? ''

function filled(value: unknown): unknown {
  if (value === null || value === undefined || value === '' || value === false) return undefined
  if (value instanceof File) return [value.name, value.size, value.lastModified].join()
  if (value instanceof Date || typeof value !== 'object') return String(value)
  const parts = Object.entries(value)
    .map(([key, part]) => [key, filled(part)])
    .filter(([, part]) => part !== undefined)
  if (parts.length === 0) return undefined
  return Array.isArray(value) ? parts.map(([, part]) => part) : Object.fromEntries(parts)
}
