import { expect, inject, test } from 'vitest'
import { loadedFor } from './built-code'

const MOST_FILES = 25
const MOST_BYTES = 150_000
/** These are still above it, and may not grow any further. */
const STILL_ABOVE = /^assets\/(Lift(Add|Edit|Transfer)Page|TicketView|MyTasksTabbedLanding|KpiLibraryPage)-/
const MOST_OF_THOSE = { files: 27, bytes: 157_000 }

const SIGN_IN = ['src/main.ts', 'src/frame/sign-in/LoginPage.vue']
const EVERY_PAGE = ['src/routes.ts', 'src/frame/layout/Layout.vue']
const OF_MASTERS = ['src/frame/masters/MasterLanding.vue', 'src/frame/masters/MasterForm.vue']

test('a screen loads few files and little code beyond what signing in has loaded', () => {
  const pieces = inject('pieces')
  const known = loadedFor(pieces, SIGN_IN)
  const [table] = loadedFor(pieces, ['src/routes.ts'])
  const screens = table!.opens.map((name) => pieces.find((piece) => piece.name === name)!)
  expect(screens.length).toBeGreaterThan(100)

  const heavy = screens.flatMap((screen) => {
    // A master's definition is loaded with the pages that all masters share.
    const pages = screen.source?.endsWith('.ts') ? OF_MASTERS : []
    const added = [...loadedFor(pieces, [...EVERY_PAGE, screen.modules[0]!, ...pages])].filter(
      (piece) => !known.has(piece),
    )
    const bytes = added.reduce((sum, { size }) => sum + size, 0)
    const most = STILL_ABOVE.test(screen.name) ? MOST_OF_THOSE : { files: MOST_FILES, bytes: MOST_BYTES }
    return added.length > most.files || bytes > most.bytes
      ? [`${screen.name}: ${added.length} files, ${bytes} bytes`]
      : []
  })
  expect(heavy).toEqual([])
})
