import { expect, inject, test } from 'vitest'
import { loadedFor, type Piece } from './built-code'

/** The limit for code that all screens share, in bytes. It loads while the user types the password. */
const MOST_SHARED = 150_000
const MOST = { files: 25, bytes: 45_000 }

const SIGN_IN = ['src/main.ts', 'src/frame/sign-in/LoginPage.vue']
const AHEAD = 'src/ahead.ts'
const OF_MASTERS = ['src/frame/masters/MasterLanding.vue', 'src/frame/masters/MasterForm.vue']

const bytesOf = (files: readonly Piece[]) => files.reduce((sum, { size }) => sum + size, 0)

test('a screen loads few files and little code after signing in', () => {
  const pieces = inject('pieces')
  const forSignIn = loadedFor(pieces, SIGN_IN)
  const known = loadedFor(pieces, [...SIGN_IN, AHEAD])
  expect(bytesOf([...known].filter((file) => !forSignIn.has(file)))).toBeLessThan(MOST_SHARED)

  const [table] = loadedFor(pieces, ['src/routes.ts'])
  const screens = table!.opens.map((name) => pieces.find((piece) => piece.name === name)!)
  expect(screens.length).toBeGreaterThan(100)
  const heavy = screens.flatMap((screen) => {
    // The screen of a master is a definition, shown by pages that all masters share.
    const pages = screen.source?.endsWith('.ts') ? OF_MASTERS : []
    const own = [...loadedFor(pieces, [screen.modules[0]!, ...pages])].filter((file) => !known.has(file))
    return own.length > MOST.files || bytesOf(own) > MOST.bytes
      ? [`${screen.name}: ${own.length} files, ${bytesOf(own)} bytes`]
      : []
  })
  expect(heavy).toEqual([])
})
