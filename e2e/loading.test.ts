import { expect, inject, test } from 'vitest'
import { loadedFor, type Piece } from './built-code'

/** What most screens share is loaded once after signing in; each screen adds its own. */
const MOST_SHARED = 140_000
const MOST = { files: 30, bytes: 45_000 }
/** It shows six lists with the forms of all of them, and may not grow any further. */
const STILL_ABOVE = /^assets\/TemplateLibrary-/
const MOST_OF_THOSE = { files: 42, bytes: 52_000 }

const SIGN_IN = ['src/main.ts', 'src/frame/sign-in/LoginPage.vue']
const EVERY_PAGE = ['src/routes.ts', 'src/frame/layout/Layout.vue']
const OF_MASTERS = ['src/frame/masters/MasterLanding.vue', 'src/frame/masters/MasterForm.vue']

const bytesOf = (files: readonly Piece[]) => files.reduce((sum, { size }) => sum + size, 0)

test('a screen loads few files and little code beyond what all screens share', () => {
  const pieces = inject('pieces')
  const known = loadedFor(pieces, SIGN_IN)
  const [table] = loadedFor(pieces, ['src/routes.ts'])
  const screens = table!.opens.map((name) => pieces.find((piece) => piece.name === name)!)
  expect(screens.length).toBeGreaterThan(100)

  const loaded = screens.map((screen) => {
    // A master's definition is loaded with the pages that all masters share.
    const pages = screen.source?.endsWith('.ts') ? OF_MASTERS : []
    const files = [...loadedFor(pieces, [...EVERY_PAGE, screen.modules[0]!, ...pages])]
    return { name: screen.name, files: files.filter((file) => !known.has(file)) }
  })
  const users = new Map<Piece, number>()
  for (const file of loaded.flatMap(({ files }) => files)) users.set(file, (users.get(file) ?? 0) + 1)
  const isShared = (file: Piece) => users.get(file)! > screens.length / 2
  expect(bytesOf([...users.keys()].filter(isShared))).toBeLessThan(MOST_SHARED)

  const heavy = loaded.flatMap(({ name, files }) => {
    const own = files.filter((file) => !isShared(file))
    const most = STILL_ABOVE.test(name) ? MOST_OF_THOSE : MOST
    return own.length > most.files || bytesOf(own) > most.bytes
      ? [`${name}: ${own.length} files, ${bytesOf(own)} bytes`]
      : []
  })
  expect(heavy).toEqual([])
})
