/*
 * Checks the pure functions behind the module rights screen on a small set of three modules and
 * three screens, without a client or backend. The tests follow the life of an edit: finding
 * screens, ticking rights, counting the differences from the saved state, and merging them with
 * what someone else has saved in the meantime.
 */
import { expect, test } from 'vitest'
import {
  ALL_RIGHTS,
  copyRights,
  countChanges,
  findModules,
  giveRights,
  missingRight,
  tickState,
  withChanges,
  type RoleRights,
} from './module-rights'

/**
 * Builds a screen on which at most "View" is given; tests that need other rights override them.
 */
const screen = (id: number, modules_rights_id: number, screen_name: string, landing = false) => ({
  id,
  modules_rights_id,
  screen_name,
  screen_code: `SCN_${id}`,
  landing,
  add_screen: false,
  edit_screen: false,
  delete_screen: false,
})
/**
 * Returns new objects at each call, because giveRights changes screens in place and one test would
 * otherwise alter the data of the next.
 */
const rights = (): RoleRights => ({
  modules: [
    { id: 1, module_code: 'MOD_A', module_name: 'Organisation', active: true },
    { id: 2, module_code: 'MOD_B', module_name: 'Lift care', active: false },
    { id: 3, module_code: 'MOD_C', module_name: 'Empty', active: false },
  ],
  screens: [screen(11, 1, 'Branches', true), screen(12, 1, 'Goods lifts'), screen(21, 2, 'Contracts')],
})

test('says that "Edit" also needs the right for another screen', () => {
  const [meetings, channel] = [
    { ...screen(1, 1, 'Meetings', true), screen_code: 'SCN_TKT_MEETINGS', edit_screen: true },
    { ...screen(2, 1, 'Channels'), screen_code: 'SCN_CHANNEL' },
  ]
  const text = '"Edit" also needs "Edit" for "Channels"'
  expect(missingRight(meetings, [meetings, channel])).toBe(text)
  expect(missingRight(meetings, [meetings, { ...channel, edit_screen: true }])).toBe('')
  expect(missingRight({ ...meetings, edit_screen: false }, [meetings, channel])).toBe('')
  // The need runs one way: "Channels" has no entry of its own among the screens that depend on
  // another, so its "Edit" never gives a hint.
  expect(missingRight({ ...channel, edit_screen: true }, [meetings, channel])).toBe('')
})

// The first row shows that a module without screens appears only when nothing is searched for. In
// the second, spaces and case are ignored: "Lift care" matches by its own name and keeps
// "Contracts", while "Organisation" keeps only "Goods lifts".
test.each([
  ['', { Organisation: ['Branches', 'Goods lifts'], 'Lift care': ['Contracts'], Empty: [] }],
  [' LIFT ', { Organisation: ['Goods lifts'], 'Lift care': ['Contracts'] }],
  ['contr', { 'Lift care': ['Contracts'] }],
  ['nothing', {}],
])('searching for "%s" finds screens by their own name or that of their module', (search, expected) => {
  const found = findModules(rights(), search).map(({ module, screens }) => [
    module.module_name,
    screens.map(({ screen_name }) => screen_name),
  ])
  expect(Object.fromEntries(found)).toEqual(expected)
})

test('a checkbox for several rights shows whether none, some or all are given', () => {
  const { screens } = rights()
  // "View" is given on one of the three screens, hence "some"; "Add" is given on none.
  expect([tickState(screens, ['landing']), tickState(screens, ['add_screen'])]).toEqual(['some', 'none'])
  giveRights(screens, ALL_RIGHTS, true)
  expect(tickState(screens, ALL_RIGHTS)).toBe('all')
})

test('removing the right to view a screen removes all others, but "Add" can be given alone', () => {
  const [branches] = rights().screens
  giveRights([branches!], ['add_screen', 'edit_screen'], true)
  giveRights([branches!], ['landing'], false)
  expect(tickState([branches!], ALL_RIGHTS)).toBe('none')
  giveRights([branches!], ['add_screen'], true)
  expect(branches).toMatchObject({ landing: false, add_screen: true })
})

test('counts changes until they are undone', () => {
  const stored = rights()
  const edited = copyRights(stored)
  giveRights(edited.screens, ['landing'], true)
  edited.modules[1]!.active = true
  // Three changes: "View" is new on "Goods lifts" and "Contracts", and one module is switched on.
  // "Branches" had "View" already and does not count.
  expect(countChanges(stored, edited)).toBe(3)

  // Skips "Branches", whose "View" was given from the start; removing it there would be a change
  // in itself.
  giveRights(edited.screens.slice(1), ['landing'], false)
  edited.modules[1]!.active = false
  expect(countChanges(stored, edited)).toBe(0)
})

test('keeps the changes of two people who edit the same role', () => {
  // Three separate copies: the state both people started from, and the edits of each.
  const [read, mine, theirs] = [rights(), rights(), rights()]
  mine.modules[0]!.active = false
  mine.screens[0]!.landing = false
  theirs.modules[1]!.active = true
  theirs.screens[0]!.edit_screen = true
  const { modules, screens } = withChanges(theirs, mine, read)
  expect(modules.map(({ active }) => active)).toEqual([false, true, false])
  // Both edited the same screen, yet both changes survive, because rights are merged one by one
  // and not screen by screen.
  expect(screens[0]).toMatchObject({ landing: false, edit_screen: true })
})
