import { vi } from 'vitest'

/**
 * Hides the page, as if the user of a phone opened another app. Returns a function that restores what the page
 * has stored, as if the phone had discarded the page.
 */
export function hidePage() {
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  visibility.mockRestore()
  const kept = { ...sessionStorage }
  return () => void Object.assign(sessionStorage, kept)
}
