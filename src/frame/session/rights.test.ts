/*
 * Checks how stored entries turn into rights, by writing them to local storage as JSON and asking
 * through the public functions. Each test starts with empty storage, since entries left by another
 * test could grant a right.
 */
import { beforeEach, expect, test } from 'vitest'
import { common_screen_auth, screen_auth } from './rights'
import { session } from './session'

beforeEach(() => localStorage.clear())

test('grants a right if any of the entries for the screen does', () => {
  const rights = [
    { screen_code: 'SCN_BRANCH', landing: true, edit_screen: false },
    { screen_code: 'SCN_BRANCH', edit_screen: true },
    { screen_code: 'SCN_REGION', add_screen: true },
  ]
  session.store({ SCREEN_RIGHT_DATASET: JSON.stringify(rights) })

  // The second entry grants editing although the first denies it. The last check shows that tenant
  // entries do not count for the platform owner's screens, which have their own list.
  expect(screen_auth('SCN_BRANCH', 'edit_screen')).toBe(true)
  expect(screen_auth('SCN_BRANCH', 'add_screen')).toBe(false)
  expect(screen_auth('SCN_STORE', 'landing')).toBe(false)
  expect(common_screen_auth('SCN_BRANCH', 'landing')).toBe(false)
})

test.each([
  ['the screen itself, with the right', ['SCRN_WAREHOUSE landing'], true],
  ['the screen itself, without the right', ['SCRN_WAREHOUSE', 'SCRN_ITEM landing edit_screen'], false],
  ['a related screen, with the right that its pages need', ['SCRN_ITEM edit_screen'], true],
  ['a related screen, without that right', ['SCRN_ITEM landing'], false],
  ['other screens', ['SCN_ROLE landing edit_screen'], false],
])('if the server sends the rights for %s, opens a page accordingly', (_, entries, isOpen) => {
  // "SCRN_ITEM edit_screen" becomes an entry with edit_screen: 1, so numbers must count as
  // switches too. Related entries apply only when the screen has none of its own, even if that one
  // grants nothing.
  const rights = entries.map((entry) => {
    const [screen_code, ...given] = entry.split(' ')
    return { screen_code, ...Object.fromEntries(given.map((right) => [right, 1])) }
  })
  session.store({ SCREEN_RIGHT_DATASET: JSON.stringify(rights) })
  expect(screen_auth('SCRN_WAREHOUSE', 'landing')).toBe(isOpen)
})

test.each([undefined, '', '[]', 'null', '{broken'])(
  'grants nothing if the stored rights are %j',
  (stored) => {
    // Undefined leaves the key absent. 'null' parses but is no list, and '{broken' makes the
    // parser throw; both end as an empty list.
    if (stored !== undefined) session.store({ COMMON_SCREEN_RIGHT_DATASET: stored })
    expect(common_screen_auth('COMMON_SCN_MODULES', 'landing')).toBe(false)
  },
)
