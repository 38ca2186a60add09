/*
 * Works a table of records the way a user does: tests mount it, click, type and press keys, then
 * read the page text, the cells or the focused element. Props come from a function, so a test can
 * change reactive state, wait with settle and look at the redrawn list. Some tests pass plain
 * arrays, which the table searches, sorts and pages itself. Others pass a list from pagedRegions,
 * where a mock plays the server and its recorded calls show which page and words were requested.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'
import { effectScope, h, reactive, type Component } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { mount } from '../../../test/mount'
import { settle } from '../../../test/person'
import CardsOrTable from './CardsOrTable.vue'
import FilterBar from './FilterBar.vue'
import { useFilteredList, type Question } from './filtered-list'
import { foundIn } from './found-rows'
import { notListed } from './not-listed'
import RecordTable from './RecordTable.vue'
import { EDIT, INACTIVATE } from './row-buttons'

const columns = [
  { text: 'Region', value: 'name' },
  { text: 'Lifts', value: 'lifts' },
]
/**
 * Lifts run through 0, 7, 4, 1, 8, 5, 2, 9, 6, 3 and then repeat, so sorting by them gives another
 * order than the ids. Region 25, for example, has (24 * 7) % 10 = 8.
 */
const regions = (count: number) =>
  Array.from({ length: count }, (_, i) => ({ id: i + 1, name: `Region ${i + 1}`, lifts: (i * 7) % 10 }))

const lines = () =>
  [...document.querySelectorAll('tbody tr')].map((line) =>
    [...line.querySelectorAll('td')].map((cell) => cell.textContent).join(' '),
  )

test('searches, sorts and pages a list, while each record keeps its number', async () => {
  const state = reactive({ rows: regions(25) })
  const person = mount(RecordTable, () => ({ columns, list: state.rows, numbered: true }))
  expect(lines()).toHaveLength(10)
  expect(person.reads('Showing 1 to 10 of 25 entries')).toBe(true)

  await person.click('Page 3')
  expect(lines()).toEqual([
    '21 Region 21 0',
    '22 Region 22 7',
    '23 Region 23 4',
    '24 Region 24 1',
    '25 Region 25 8',
  ])

  // The trailing space and the small letter do not matter: Region 2 and Regions 20 to 25 match,
  // seven in all. They fit on one page, so the table has to leave page 3.
  await person.fill('Search', 'region 2 ')
  expect(person.reads('Showing 1 to 7 of 7 entries')).toBe(true)
  // The first click sorts upwards, the second downwards. Region 25 leads with 8 lifts and keeps
  // number 25, its place in the full list.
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
  expect(person.reads('Showing 1 to 10 of 26 entries')).toBe(true)
})

test.each([
  ['table', RecordTable],
  ['cards', CardsOrTable],
])('%s: keeps the page after a reload, but opens the first one when filters are applied', async (_, list) => {
  const state = reactive({ rows: regions(60) })
  const reload = (count: number) => (state.rows = regions(count))
  const person = mount(
    () => [
      h(FilterBar, { onApply: () => reload(50) }),
      h(list as Component, { columns, list: state.rows }, { card: () => 'Region' }),
    ],
    () => ({}),
  )
  await person.click('Page 3')
  reload(59)
  await person.see(/Showing (21 to 30|49 to 59) of 59/)
  // Fifty rows still have a third page in both layouts, from row 21 or row 49, so a shorter list
  // alone does not explain the return to row 1.
  await person.click('Apply')
  await person.see(/Showing 1 to \d+ of 50/)
})

test('shares the rows that its search has found, in the order of the table', async () => {
  const state = reactive({ rows: regions(25) })
  const person = mount(RecordTable, () => ({ columns, list: state.rows }))
  await person.fill('Search', 'region 2')
  await person.click('Lifts')
  // Ascending lifts of the seven matches: 0, 1, 3, 4, 7, 7, 8. Regions 2 and 22 both have 7 and
  // stay in the order of the list.
  expect(foundIn(state.rows).map(({ id }) => id)).toEqual([21, 24, 20, 23, 2, 22, 25])
  expect(foundIn(regions(3))).toHaveLength(3)
})

/** Returns a list of regions that the server filters and pages. */
function pagedRegions(ask: (question: Question) => object, hidesRows = false) {
  // The list is created outside a component here, so a scope has to own its reactive effects.
  // Stopping it after the test keeps them from running on into the next one.
  const scope = effectScope()
  afterThisTest(() => scope.stop())
  return scope.run(() =>
    useFilteredList<object>({
      name: 'Regions',
      // The mock returns only the body of a response; this puts it under data, as axios does, and
      // makes it a promise. A mocked empty object is thus a response without rows, which the list
      // treats as a failed load.
      ask: async (question) => ({ data: ask(question) }),
      filters: [{ key: 'state', label: 'State', none: 'no_state', column: 'name' }],
      text: { key: 'text', none: 'no_text' },
      textOf: hidesRows ? JSON.stringify : undefined,
    }),
  )!
}

test('loads a list page by page if the server pages it, and sorts and numbers only the rows shown', async () => {
  const ask = vi.fn((_: Question): object => ({ data: regions(10), count: 21 }))
  const list = pagedRegions(ask)
  const person = mount(RecordTable, () => ({ columns, list, numbered: true }))
  await list.read()
  ask.mockReturnValueOnce({})
  await person.click('Page 3')
  await person.see('These are the previous rows')
  expect(person.reads('Showing 1 to 10 of 21 entries')).toBe(true)
  await person.click('Try again')
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 3, size: 10 })
  expect(lines()[0]).toBe('1 Region 1 0')
  expect(person.reads('Only this page is sorted')).toBe(false)
  await person.click('Region')
  await person.click('Region')
  // Region 10 comes before Region 9 in descending order, so the digits in a name are compared as a
  // number. As plain text, "Region 9" would lead.
  expect(lines()[0]).toBe('10 Region 10 3')
  expect(person.reads('Only this page is sorted')).toBe(true)
  // First load, failed page 3 and its repetition; sorting has sent no request.
  expect(ask).toHaveBeenCalledTimes(3)

  // The last record of the third page is gone: there are only two pages left.
  ask.mockReturnValue({ data: regions(10), count: 20 })
  // The list learns only from a response that 20 records are left. These fill two pages of ten, so
  // it has to ask once more, now for page 2.
  await list.readAgain()
  await settle()
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 2 })

  await person.fill('Search', 'east')
  expect(ask.mock.lastCall![0]).toMatchObject({ words: { text: 'no_text' } })
  ask.mockReturnValue({ data: [], count: 0 })
  // The event must be cancelable, or preventDefault would have no effect and defaultPrevented
  // would stay false.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  document.querySelector('.search input')?.dispatchEvent(enter)
  await person.see('Nothing found for "east"')
  // Otherwise the browser would submit a form around the list.
  expect(enter.defaultPrevented).toBe(true)
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 1, words: { text: 'east' } })
})

test('says where it has found nothing, and starts at the top after each search', async () => {
  const tabs = [
    { value: 'approved', text: 'Approved' },
    { value: 'pending', text: 'Pending' },
  ]
  const state = reactive({ tab: 'approved', filtered: false })
  const person = mount(RecordTable, () => ({ columns, list: regions(50), tabs, ...state }))
  const scroller = document.querySelector('.scroller')!
  scroller.scrollTop = 300
  await person.fill('Search', 'Region 7')
  expect(scroller.scrollTop).toBe(0)

  await person.fill('Search', 'Acres')
  await person.see('Nothing found for "Acres" in "Approved" Clear the search')
  Object.assign(state, { tab: 'pending', filtered: true })
  await person.see('Nothing found for "Acres" in "Pending" with these filters')
})

test('offers to search all pages if the typed text is not on this one', async () => {
  const ask = vi.fn((_: Question): object => ({ data: regions(10), count: 21 }))
  // With textOf given, the typed text is also compared with the loaded rows, here as JSON. No
  // region contains "Menon", so this page has nothing to show, although another page might.
  const list = pagedRegions(ask, true)
  const person = mount(RecordTable, () => ({ columns, list }))
  await list.read()
  await person.fill('Search', 'Menon')
  await person.see('"Menon" is not on this page')
  await person.see('Press Enter')
  await person.click('Search all pages')
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 1, words: { text: 'Menon' } })
  expect(person.reads('Press Enter')).toBe(false)
})

test('says why a filter has no entries', async () => {
  const list = pagedRegions(() => ({ data: regions(10), count: 21 }))
  const states = reactive({ rows: [], count: 0, reading: false, failed: false, readAgain: vi.fn() })
  const waitsFor = 'Choose a country first'
  const person = mount(RecordTable, () => ({ columns, list, offers: () => ({ ...states, waitsFor }) }))
  await list.read()
  await person.click('Filter State')
  document
    .querySelector<HTMLElement>('.multi-pick .v-field')!
    .dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  await person.see(waitsFor)
})

test('never shows a list that could not be loaded as an empty one', async () => {
  const list = reactive({ rows: [] as object[], count: 0, reading: false, failed: true, readAgain: vi.fn() })
  const state = reactive({ filtered: false })
  const person = mount(RecordTable, () => ({ ...state, list, columns, empty: 'No regions yet' }))
  expect(person.reads('could not be loaded')).toBe(true)
  expect(person.reads('No regions yet')).toBe(false)
  await person.click('Try again')
  expect(list.readAgain).toHaveBeenCalledOnce()

  list.rows = regions(2)
  await person.see('Rows may be missing or out of date')
  // Once the failure is gone, an empty list can have two reasons. Active filters take precedence
  // over the text that the page gives in empty.
  Object.assign(list, { rows: [], failed: false })
  state.filtered = true
  await person.see('Nothing matches the filters')
  state.filtered = false
  await person.see('No regions yet')
})

test('says that the server does not offer a list, and shows no total and no "Try again"', async () => {
  const missing = new AxiosError('missing', '', undefined, null, { status: 404 } as AxiosResponse)
  // These are functions rather than promises, so that the rejection arises only when the list asks
  // and notListed is attached to catch it.
  const answers = [
    () => Promise.reject(missing),
    () => Promise.resolve({ data: { data: regions(2), count: 2 } }),
  ]
  const list = useFilteredList({
    name: 'regions',
    filters: [],
    ask: () => answers.shift()!().catch(notListed),
  })
  const person = mount(RecordTable, () => ({ columns, list, empty: 'No regions yet' }))
  await list.read()
  await person.see('This list is not available here')
  expect(person.reads('No regions yet')).toBe(false)
  expect(person.offers('Try again')).toBe(false)
  expect(person.reads('entries')).toBe(false)
  await list.read()
  await person.see('Region 2')
})

test('opens a row to show more, and names the buttons of a row after its record', async () => {
  const press = vi.fn()
  const actions = [
    { ...EDIT, when: ({ id }: { id: number }) => id === 2, press },
    { ...INACTIVATE, right: false, press },
  ]
  const person = mount(RecordTable, () => ({ columns, list: regions(2), actions }), {
    more: ({ row }: { row: { lifts: number } }) => `${row.lifts} lifts in all`,
  })
  expect(person.offers('Edit Region 1')).toBe(false)
  expect(person.offers('Inactivate Region 2')).toBe(false)
  await person.click('Edit Region 2')
  expect(press).toHaveBeenCalledWith(expect.objectContaining({ id: 2 }))
  await person.click('Details Region 2')
  await person.see('7 lifts in all')
  expect(person.reads('0 lifts in all')).toBe(false)
  await person.click('Details Region 2')
  expect(person.reads('lifts in all')).toBe(false)
})

test('opens and closes a row by a click on it, but not beside its buttons or with the second click', async () => {
  const person = mount(
    RecordTable,
    () => ({ columns, list: regions(1), actions: [{ ...EDIT, press() {} }] }),
    { more: () => 'All lifts' },
  )
  // The browser counts quick clicks in detail: 1 for a single click, 2 for the second of a double
  // click. If the second one counted, a double click would open the row and close it at once.
  const click = async (cell: string, detail = 1) => {
    document.querySelector(cell)!.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }))
    await settle()
    return person.reads('All lifts')
  }
  expect(await click('td.actions')).toBe(false)
  expect(await click('td.lead')).toBe(true)
  expect(await click('td.lead', 2)).toBe(true)
  expect(await click('td.lead')).toBe(false)
})

test('scrolls to the first row of another page, but does not scroll the window after a search', async () => {
  // The prototype method is replaced to record calls without scrolling, and mock.contexts holds
  // the elements it was called on. All elements share it, so it is restored after the test.
  const scroll = vi.spyOn(Element.prototype, 'scrollIntoView').mockImplementation(() => {})
  afterThisTest(() => scroll.mockRestore())
  const ask = vi.fn((_: Question): object => ({ data: regions(10), count: 21 }))
  const list = pagedRegions(ask)
  const person = mount(RecordTable, () => ({ columns, list }))
  await list.read()
  ask.mockReturnValueOnce({})
  await person.click('Next page')
  await person.see('These are the previous rows')
  expect(scroll).not.toHaveBeenCalled()
  await person.click('Try again')
  expect(scroll.mock.contexts).toEqual([document.querySelector('thead')])
  await list.search('east')
  await settle()
  expect(scroll).toHaveBeenCalledOnce()
})

test('moves the focus to the next row when a row disappears, and to the table header after the last one', async () => {
  const state = reactive({ rows: regions(3) })
  mount(RecordTable, () => ({ columns, list: state.rows, selectable: true }))
  // This is the tick box of Region 2, the row about to go. Region 3 then moves up into its place
  // and gets the focus; without rows, only the header is left.
  document.querySelectorAll<HTMLElement>('tbody input')[1]!.focus()
  state.rows.splice(1, 1)
  await settle()
  expect(document.activeElement?.textContent).toContain('Region 3')
  state.rows = []
  await settle()
  expect(document.activeElement?.textContent).toContain('Lifts')
})

test('selects all rows of a list without pages, even those not drawn yet, and one by a click on it', async () => {
  const state = reactive({ selected: [] as { id: number }[] })
  const person = mount(RecordTable, () => ({
    columns,
    list: regions(25),
    endless: true,
    ticksByRow: true,
    selectable: ({ id }: { id: number }) => id !== 3,
    selected: state.selected,
    'onUpdate:selected': (rows: { id: number }[]) => (state.selected = rows),
  }))
  const press = (line: number, detail = 1) =>
    document
      .querySelectorAll<HTMLElement>('tbody tr')
      [line]!.querySelectorAll('td')[1]!
      .dispatchEvent(new MouseEvent('click', { detail, bubbles: true }))
  press(1)
  press(1, 2)
  press(2)
  // Two of the three clicks have no effect: the second click of a double click would otherwise
  // clear Region 2 again, and selectable rules out Region 3.
  expect(state.selected.map(({ id }) => id)).toEqual([2])
  await person.click('Select all rows')
  expect(state.selected).toHaveLength(24)
  press(1)
  expect(state.selected).toHaveLength(23)
})

/** Presses a key in a field, and returns whether the browser's own reaction was prevented. */
async function pressIn(field: Element, key: string) {
  // leavesRows looks at the focused element, so the field gets the focus before the event. A key
  // event from a script has no default action: if Tab moves the focus here, the table has done it.
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  ;(field as HTMLElement).focus()
  field.dispatchEvent(event)
  await settle()
  return event.defaultPrevented
}
const amounts = () => [...document.querySelectorAll<HTMLInputElement>('[name="lifts"]')]
/** Fields for both columns of a row, with the number of the row in their ids. */
const fields = {
  'item.name': () => h('input', { name: 'name' }),
  'item.lifts': ({ row }: { row: { id: number } }) => h('input', { name: 'lifts', id: row.id }),
}

test('Enter and the arrow keys stay in the column, and do not submit the form around the list', async () => {
  mount(RecordTable, () => ({ columns, list: regions(3) }), fields)
  // Each step holds the starting row, the key and the row expected afterwards. The name fields in
  // between have to be passed over, and Enter in the last row stays there, as no page follows.
  for (const [from, key, to] of [
    [0, 'Enter', 1],
    [1, 'ArrowDown', 2],
    [2, 'Enter', 2],
    [2, 'ArrowUp', 1],
  ] as const) {
    // The browser would submit the form otherwise.
    expect(await pressIn(amounts()[from]!, key)).toBe(true)
    expect(document.activeElement).toBe(amounts()[to])
  }
})

test('a button that adds a row leads to its first field, even if that is on the next page', async () => {
  // Ten rows fill the first page exactly, so the added one stands alone on a second page.
  const rows = reactive(regions(10))
  const actions = [
    { name: 'Add another', icon: '', lines: 'add', press: () => rows.push({ ...rows[0]!, id: 11 }) },
  ]
  const person = mount(RecordTable, () => ({ columns, list: rows, actions }), fields)
  await person.click('Add another')
  await person.see('Showing 11 to 11')
  await expect.poll(() => document.activeElement).toBe(document.querySelector('[name="name"]'))
})

test('Tab continues on the next page, but only if the user has typed something on this one', async () => {
  const person = mount(RecordTable, () => ({ columns, list: regions(25) }), fields)
  // An input event is enough to count as typing, but only for its page. The first Tab leads to
  // page 2, where nothing has been typed, so the next Tab is left to the browser and the page
  // stays.
  amounts()[3]!.dispatchEvent(new Event('input', { bubbles: true }))
  await pressIn(amounts().at(-1)!, 'Tab')
  expect(document.activeElement).toBe(document.querySelector('[name="name"]'))
  expect(await pressIn(amounts().at(-1)!, 'Tab')).toBe(false)
  expect(person.reads('Showing 11 to 20')).toBe(true)
})

test('Enter and the down arrow continue on the next page, unless it cannot be opened', async () => {
  const person = mount(RecordTable, () => ({ columns, list: regions(25) }), fields)
  await pressIn(amounts().at(-1)!, 'ArrowDown')
  expect(document.activeElement!.id).toBe('11')
  await pressIn(amounts().at(-1)!, 'Enter')
  expect(document.activeElement!.id).toBe('21')
  expect(person.reads('Showing 21 to 25')).toBe(true)

  const ask = vi.fn((_: Question): object => ({ data: regions(10), count: 21 }))
  const list = pagedRegions(ask)
  mount(RecordTable, () => ({ columns, list }), fields)
  await list.read()
  await settle()
  // From here on responses lack their rows, so page 2 is requested but cannot be shown. The focus
  // then has to stay in the field that the user was in.
  ask.mockReturnValue({})
  const last = amounts().at(-1)!
  await pressIn(last, 'Enter')
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 2 })
  expect(document.activeElement).toBe(last)
})
