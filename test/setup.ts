import { afterEach } from 'vitest'
import { toasts } from '@/kit/messages/toast'
import { clearAway } from './cleanup'

afterEach(() => {
  clearAway()
  // All tests of a worker share them.
  toasts.splice(0)
})

// Dialogs and menus ask for it; the simulated page has none.
globalThis.visualViewport ??= null
