import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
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
  await person.fill('Choice', 'NORTH')
  expect(options()).toEqual(['North', 'Northern Annex'])

  const input = document.querySelector<HTMLInputElement>('.v-overlay input:not([type="hidden"])')!
  input.focus()
  await settle()
  input.value = 'annex'
  input.dispatchEvent(new Event('input', { bubbles: true }))
  await person.click('Select All (1 found)')
  expect(options()).toEqual(['Northern Annex'])
  expect(list.chosen.choice).toEqual([2])
})

test.each([
  [['Select All'], 'none'],
  [['Select All', 'Lift 0'], Array.from({ length: 299 }, (_, id) => id + 2)],
])('asks for everything only if all entries of a long list are chosen: %j', async (choices, sent) => {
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
  await list.read()
  expect(ask.mock.lastCall![0].words).toEqual({})
  expect(list.rows.map(({ id }) => id)).toEqual([2])
  expect(await list.readWhole()).toHaveLength(1)
})

test('saves the chosen columns on "Show", and shows all columns if no choice can be read', async () => {
  const columns = ['sno', 'actions', 'name'].map((value) => ({ text: value, value }))
  const shownWith = (stored: string) => {
    localStorage.setItem('liftsHeader', stored)
    return useColumnChoice('liftsHeader', columns).shown.map(({ value }) => value)
  }
  afterThisTest(() => localStorage.clear())
  expect(shownWith('[]')).toHaveLength(3)
  expect(shownWith('{"value":')).toHaveLength(3)
  expect(shownWith('[{"value":"name"},{"value":"action"},{"value":"gone"}]')).toEqual(['actions', 'name'])

  const choice = useColumnChoice('liftsHeader', columns)
  const person = mount(ColumnChooser, () => ({ choice }))
  await person.click('Columns')
  await person.click('name')
  expect(choice.shown).toHaveLength(2)
  await person.click('Show')
  expect(choice.shown.map(({ value }) => value)).toEqual(['actions'])
  expect(localStorage.getItem('liftsHeader')).toBe('[{"text":"actions","value":"action"}]')
})
