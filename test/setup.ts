import { afterEach } from 'vitest'
import { toasts } from '@/kit/messages/toast'
import { clearAway } from './cleanup'

afterEach(() => {
  clearAway()
  // All tests of a worker share the toasts.
  toasts.splice(0)
})

// Dialogs and menus read this property, which the simulated page lacks.
globalThis.visualViewport ??= null
