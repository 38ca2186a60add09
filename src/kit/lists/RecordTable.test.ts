import { expect, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import { firstQuery, type ListQuery } from './record-rows'
import RecordTable from './RecordTable.vue'
import RowAction from './RowAction.vue'

const columns = [
  { text: 'Region', value: 'name' },
  { text: 'Lifts', value: 'lifts' },
]
const regions = (count: number) =>
  Array.from({ length: count }, (_, i) => ({ id: i + 1, name: `Region ${i + 1}`, lifts: (i * 7) % 10 }))

const lines = () =>
  [...document.querySelectorAll('tbody tr')].map((line) =>
    [...line.querySelectorAll('td')].map((cell) => cell.textContent).join(' '),
  )

test('a list is searched, sorted and paged while each record keeps its number', async () => {
  const state = reactive({ rows: regions(25) })
  const person = mount(RecordTable, () => ({ columns, rows: state.rows, numbered: true }))
  expect(lines()).toHaveLength(10)
  expect(person.reads('1-10 of 25')).toBe(true)

  await person.click('Last page')
  expect(lines()).toEqual([
    '21 Region 21 0',
    '22 Region 22 7',
    '23 Region 23 4',
    '24 Region 24 1',
    '25 Region 25 8',
  ])

  await person.fill('Search', 'region 2')
  expect(person.reads('1-7 of 7')).toBe(true)
  await person.click('Lifts')
  await person.click('Lifts')
  expect(lines()[0]).toBe('25 Region 25 8')

  state.rows.push({ id: 26, name: 'Region 26', lifts: 9 })
  state.rows[24]!.name = 'Region 2, east'
  await settle()
  expect(lines().slice(0, 2)).toEqual(['26 Region 26 9', '25 Region 2, east 8'])

  await person.click('S.No')
  await person.click('S.No')
  expect(lines()[0]).toBe('26 Region 26 9')

  await person.fill('Search', 'nowhere')
  await person.click('Clear the search')
  expect(person.reads('1-10 of 26')).toBe(true)
})

test('a list paged by the back end says what to read, and sorts and numbers only what it shows', async () => {
  const state = reactive({ query: firstQuery(), total: 21 })
  const person = mount(RecordTable, () => ({
    ...state,
    columns,
    rows: regions(10),
    numbered: true,
    'onUpdate:query': (query: ListQuery) => (state.query = query),
  }))
  await person.click('Last page')
  expect(state.query).toMatchObject({ page: 3, size: 10 })
  expect(lines()[0]).toBe('1 Region 1 0')
  await person.click('Region')
  await person.click('Region')
  expect(state.query.page).toBe(3)
  expect(lines()[0]).toBe('10 Region 10 3')

  state.total = 20
  await settle()
  expect(state.query.page).toBe(2)

  await person.fill('Search', 'east')
  expect(state.query.search).toBe('')
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true })
  document.querySelector('.search input')?.dispatchEvent(enter)
  expect(state.query).toMatchObject({ search: 'east', page: 1 })
})

test('a list that could not be read never looks like an empty one', async () => {
  const state = reactive({ rows: [] as object[], failed: true, filtered: false })
  const readAgain = vi.fn()
  const person = mount(RecordTable, () => ({
    ...state,
    columns,
    empty: 'No regions yet',
    onReadAgain: readAgain,
  }))
  expect(person.reads('could not be read')).toBe(true)
  expect(person.reads('No regions yet')).toBe(false)
  await person.click('Try again')
  expect(readAgain).toHaveBeenCalledOnce()

  state.rows = regions(2)
  await person.see('Rows may be missing or out of date')
  Object.assign(state, { rows: [], failed: false, filtered: true })
  await person.see('Nothing matches the filters')
  state.filtered = false
  await person.see('No regions yet')
})

test('a row opens to show more, and its buttons are read out with its record', async () => {
  const person = mount(RecordTable, () => ({ columns, rows: regions(2) }), {
    more: ({ row }: { row: { lifts: number } }) => `${row.lifts} lifts in all`,
    actions: () => h(RowAction, { icon: '', title: 'Edit' }),
  })
  expect(person.offers('Edit Region 2')).toBe(true)
  await person.click('Details Region 2')
  await person.see('7 lifts in all')
  expect(person.reads('0 lifts in all')).toBe(false)
  await person.click('Details Region 2')
  expect(person.reads('lifts in all')).toBe(false)
})

test('a row that goes leaves the focus to the list', async () => {
  const state = reactive({ rows: regions(3) })
  mount(RecordTable, () => ({ columns, rows: state.rows, selectable: true }))
  document.querySelector<HTMLElement>('tbody input')!.focus()
  state.rows.shift()
  await settle()
  expect(document.activeElement?.querySelector('table')).toBeTruthy()
  expect(document.activeElement).not.toBe(document.body)
})

test('without pages all rows are ticked at once, also those not drawn yet, and one by a click on it', async () => {
  const state = reactive({ selected: [] as { id: number }[] })
  const person = mount(RecordTable, () => ({
    ...{ columns, rows: regions(25), endless: true, ticksByRow: true },
    selectable: ({ id }: { id: number }) => id !== 3,
    selected: state.selected,
    'onUpdate:selected': (rows: { id: number }[]) => (state.selected = rows),
  }))
  const press = (line: number) =>
    document.querySelectorAll<HTMLElement>('tbody tr')[line]!.querySelectorAll('td')[1]!.click()
  press(1)
  press(2)
  expect(state.selected.map(({ id }) => id)).toEqual([2])
  await person.click('Select all rows')
  expect(state.selected).toHaveLength(24)
  press(1)
  expect(state.selected).toHaveLength(23)
})
