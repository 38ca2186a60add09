import { afterAll, afterEach, vi } from 'vitest'
import { attempts } from '@/frame/requests/first-attempt'
import { knownTickets } from '@/helpdesk/tickets/known-tickets'
import { toasts } from '@/kit/messages/toast'
import { clearAway } from './cleanup'
import { goTo } from './happy-window'

afterEach(() => {
  clearAway()
  // All tests of a worker share the page, the toasts, the tickets seen and the failed attempts to save.
  document.body.replaceChildren()
  goTo('http://acme.localhost/')
  toasts.splice(0)
  knownTickets.clear()
  attempts.clear()
})

// Code that is still loading when its test file ends would fail to load, also for the next files of the worker.
afterAll(() => vi.dynamicImportSettled())

// Dialogs and menus read this property, which the simulated page lacks.
globalThis.visualViewport ??= null
