/*
 * Checks how a filter in a column header collects a choice and when that choice reaches the
 * server, and how the chosen columns of a list are saved. Filter tests go through open, which
 * mounts a table with one filter and a mocked request. A choice made in the menu changes
 * list.chosen, and the words of the recorded requests show what was sent. The helpers below leave
 * a menu by mouse or key and open it again. The column tests use localStorage and clear it
 * afterwards, because a saved choice would change the next test.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { mount } from '../../../test/mount'
import { settle, type Person } from '../../../test/person'
import { useColumnChoice } from './column-choice'
import ColumnChooser from './ColumnChooser.vue'
import { useFilteredList, type ListFilter, type Question } from './filtered-list'
import RecordTable from './RecordTable.vue'

/** Opens a list of buildings with one filter in a column header. */
function open(filter: Partial<ListFilter>, offered: object[]) {
  const rows = [
    { id: 1, name: 'Tower One', made: '2026-03-01T10:00:00' },
    { id: 2, name: 'Club House', made: '2026-03-05T10:00:00' },
  ]
  const ask = vi.fn(async (_: Question) => ({ data: { data: rows, count: 2 } }))
  const page = effectScope()
  afterThisTest(() => page.stop())
  const one = { key: 'choice', label: 'Choice', none: 'none', column: 'name', ...filter }
  const list = page.run(() => useFilteredList({ name: 'Buildings', ask, filters: [one] }))!
  const columns = [
    { text: 'Building', value: 'name' },
    { text: 'Made on', value: 'made' },
  ]
  const person = mount(RecordTable, () => ({ list, columns, offers: () => offered, searchable: false }))
  return { ask, list, person }
}

const blocks = [
  { building_id: 1, block_wing: 'North' },
  { building_id: 1, block_wing: 'South' },
  { building_id: 2, block_wing: 'Northern Annex' },
  { building_id: 2, block_wing: 'Old North' },
]
const ofBlocks = { itemTitle: 'block_wing', itemValue: 'building_id', shared: true, selectsAll: true }

test('selects and clears entries with the same value together', async () => {
  const { ask, list, person } = open(ofBlocks, blocks)
  await list.read()
  await person.click('Filter Choice')
  // Entries with the same building_id count as one choice. South selects value 1 and with it
  // North, so the field shows the first name and "(+1)". Choosing North later clears both, which
  // leaves value 2.
  await person.choose('Choice', 'South')
  expect(list.chosen.choice).toEqual([1])
  expect(person.reads('North (+1)')).toBe(true)
  await person.choose('Choice', 'Select All')
  expect(list.chosen.choice).toEqual([1, 2])
  await person.choose('Choice', 'North')
  expect(list.chosen.choice).toEqual([2])
  await person.click('Search')
  expect(ask.mock.lastCall![0].words).toEqual({ choice: [2] })
})

test('finds entries by how they begin, or else by any part', async () => {
  const { list, person } = open(ofBlocks, blocks)
  await list.read()
  await person.click('Filter Choice')
  const options = () => [...document.querySelectorAll('[role="option"]')].map((one) => one.textContent)
  const field = document.querySelector<HTMLInputElement>('.v-overlay input:not([type="hidden"])')!
  await expect.poll(() => document.activeElement).toBe(field)
  async function search(text: string) {
    field.value = text
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await settle()
  }
  // Names that begin with the text win, so "Old North" is left out although it contains the word.
  // No name begins with "annex", so there any part counts.
  await search('NORTH')
  expect(options()).toEqual(['North', 'Northern Annex'])
  await search('annex')
  await person.click('Select All (1 found)')
  expect(options()).toEqual(['Northern Annex'])
  expect(list.chosen.choice).toEqual([2])
})

/** Clicks beside the menu. Returns what `look` finds before the click itself has an effect. */
function clickBeside<Found>(look?: () => Found) {
  let found: Found | undefined
  // This listener runs when the click reaches the body, after mousedown. A choice it already finds
  // was therefore applied before a clicked element's own effect could rely on it.
  document.body.addEventListener('click', () => (found = look?.()), { once: true })
  for (const type of ['mousedown', 'click'])
    document.body.dispatchEvent(new MouseEvent(type, { bubbles: true }))
  return found
}

/** Presses a key in the first field of the open menu, if there is one. */
async function pressKey(key: string) {
  const field = document.querySelector('.v-overlay--active form input:not([type="hidden"])')
  field?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  await settle()
}

/** Opens a menu again. Its icon ignores clicks for 50 ms after the menu has closed. */
async function reopen(person: Person, icon = 'Filter Choice') {
  await settle()
  await new Promise((resolve) => setTimeout(resolve, 100))
  await person.click(icon)
}

test('applies a new choice however the user leaves the menu, except with Escape', async () => {
  const { ask, list, person } = open({}, [
    { id: 1, name: 'North' },
    { id: 2, name: 'South' },
  ])
  await list.read()
  // Leaves out the first request, which list.read sends before there is a choice.
  const sent = () => ask.mock.calls.slice(1).map(([{ words }]) => words.choice)

  await person.click('Filter Choice')
  await person.choose('Choice', 'North')
  expect(clickBeside(sent)).toEqual([[1]])

  await reopen(person)
  await person.choose('Choice', 'South')
  await pressKey('Escape')
  expect(list.chosen.choice).toEqual([1])

  await reopen(person)
  clickBeside()
  await settle()
  expect(sent()).toEqual([[1]])

  await reopen(person)
  await person.choose('Choice', 'South')
  await pressKey('Enter')
  await expect.poll(sent).toEqual([[1], [1, 2]])
})

test('restores the period if the new one is invalid', async () => {
  const { ask, list, person } = open({ period: true }, [])
  await list.read()
  await person.click('Filter Choice')
  await person.fill('From', '02-03-2026')
  await person.click('Search')
  await reopen(person)
  // Dates are typed with the day first, so this is 1 March, one day before the start of the
  // period. The menu drops it and returns to the open period from 2 March, without a third
  // request.
  await person.fill('To', '01-03-2026')
  clickBeside()
  await settle()
  expect(list.chosen.choice).toEqual({ from: '2026-03-02', to: null })
  expect(ask).toHaveBeenCalledTimes(2)
})

test.each([
  [['Select All'], 'none'],
  [['Select All', 'Lift 0'], Array.from({ length: 299 }, (_, id) => id + 2)],
])('asks for everything only if all entries of a long list are chosen: %j', async (choices, sent) => {
  // Ids run from 1 to 300, but names from "Lift 0". Without Lift 0, the ids 2 to 300 have to be
  // sent one by one; with all entries, the word for no filter is enough.
  const entries = Array.from({ length: 300 }, (_, id) => ({ id: id + 1, name: `Lift ${id}` }))
  const { ask, list, person } = open({ selectsAll: true }, entries)
  await list.read()
  await person.click('Filter Choice')
  await person.choose('Choice', ...choices)
  await person.click('Search')
  expect(ask.mock.lastCall![0].words).toEqual({ choice: sent })
})

test('hides loaded rows outside a period that the server does not know, even after a reload', async () => {
  const { ask, list, person } = open({ period: true, narrows: true, column: 'made' }, [])
  await list.read()
  await person.click('Filter Choice')
  await person.fill('From', '02-03-2026')
  expect(person.reads('Tower One')).toBe(true)
  await person.click('Search')
  await person.missAfterwards('Tower One')
  expect(ask).toHaveBeenCalledTimes(1)
  // The period is not among the words sent, so the response contains both buildings again. The
  // list itself has to drop Tower One, made on 1 March, after each load.
  await list.read()
  expect(ask.mock.lastCall![0].words).toEqual({})
  expect(list.rows.map(({ id }) => id)).toEqual([2])
  expect(await list.readWhole()).toHaveLength(1)
})

const listed = ['sno', 'actions', 'name'].map((value) => ({ text: value, value }))

test('saves the chosen columns on "Show", and shows all columns if no choice can be read', async () => {
  const shownWith = (stored: string) => {
    localStorage.setItem('liftsHeader', stored)
    return useColumnChoice('liftsHeader', listed).shown.map(({ value }) => value)
  }
  afterThisTest(() => localStorage.clear())
  expect(shownWith('[]')).toHaveLength(3)
  expect(shownWith('{"value":')).toHaveLength(3)
  // The order of the list counts, not that of the storage. "action" finds the column of the row
  // buttons, and the unknown "gone" is ignored.
  expect(shownWith('[{"value":"name"},{"value":"action"},{"value":"gone"}]')).toEqual(['actions', 'name'])

  const choice = useColumnChoice('liftsHeader', listed)
  const person = mount(ColumnChooser, () => ({ choice }))
  await person.click('Columns')
  await person.click('name')
  expect(choice.shown).toHaveLength(2)
  await person.click('Show')
  expect(choice.shown.map(({ value }) => value)).toEqual(['actions'])
  expect(localStorage.getItem('liftsHeader')).toBe('[{"text":"actions","value":"action"}]')
})

test('also shows the ticked columns after a click elsewhere, but not after Escape or if none are ticked', async () => {
  const choice = useColumnChoice('liftsHeader', listed)
  afterThisTest(() => localStorage.clear())
  const shown = () => choice.shown.map(({ value }) => value)
  const person = mount(ColumnChooser, () => ({ choice }))
  await person.click('Columns')
  await person.click('sno')
  expect(clickBeside(shown)).toEqual(['actions', 'name'])

  await reopen(person, 'Columns')
  await person.click('name')
  await pressKey('Escape')
  // Escape must have restored the tick of "name", or the next two clicks would leave it ticked and
  // save it alone. With nothing ticked, the choice stays as it was: keeping an empty one would
  // show all three columns.
  await reopen(person, 'Columns')
  await person.click('actions')
  await person.click('name')
  clickBeside()
  expect(shown()).toEqual(['actions', 'name'])
})
