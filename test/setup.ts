import { afterEach } from 'vitest'
import { clearAway } from './cleanup'

afterEach(clearAway)

// Dialogs and menus ask for it; the simulated page has none.
globalThis.visualViewport ??= null
