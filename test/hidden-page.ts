import { vi } from 'vitest'

/**
 * Hides the page, as if the user of a phone opened another app. Returns a function that brings back what the page
 * has kept, for a page that is opened afterwards: the phone may have discarded the first one.
 */
export function hidePage() {
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  visibility.mockRestore()
  const kept = { ...sessionStorage }
  return () => void Object.assign(sessionStorage, kept)
}
