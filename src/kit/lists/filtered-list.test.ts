/*
 * Runs the filtered list against a fake `ask` and checks both the questions it sends and the state
 * it shows. Chosen values and typed text wait in the list's state until a page or search sends
 * them; the rows in view keep a copy of the query that loaded them. Most tests therefore change
 * the state first, then compare `ask.mock.lastCall` with the list. Answers are plain objects, and
 * one without a `data` list stands for a failed request.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { settle } from '../../../test/person'
import { useFilteredList, type Question } from './filtered-list'

/** Opens a list of lifts as a screen does. */
function open(ask: (question: Question) => unknown) {
  // The scope takes the place of a component, so a list can be left before its test ends, as when
  // the user moves to another page.
  const page = effectScope()
  const list = page.run(() =>
    useFilteredList({
      name: 'Lifts',
      ask: async (question) => ({ data: (await ask(question)) as { data?: object[]; count?: number } }),
      filters: [
        { label: 'Branch', key: 'branch_id', none: '~~nodata~~' },
        { label: 'Status', key: 'status', none: 'no_status', single: true },
      ],
      text: { key: 'text', none: 'no_text' },
    }),
  )!
  afterThisTest(() => page.stop())
  return { list, leave: () => page.stop() }
}

test('sends the chosen values with the next page or search, and a fixed word for each filter without one', async () => {
  const ask = vi.fn((_: Question) => ({ data: [{ id: 1 }], count: 25 }))
  const { list } = open(ask)
  expect(list).toMatchObject({ count: undefined, reading: true })
  await list.readUnfiltered()
  expect(list).toMatchObject({ count: 25, reading: false })

  // Status 0 is a real choice. A check for truthy values would send "no_status" instead.
  Object.assign(list.chosen, { branch_id: [3, 4], status: 0 })
  await list.follow({ ...list.query, page: 3 })
  expect(ask).toHaveBeenLastCalledWith({
    page: 3,
    size: 10,
    words: { branch_id: [3, 4], status: 0, text: 'no_text' },
    filtered: true,
    whole: false,
  })
  // Only `sort` differs here, and `follow` compares it by identity. Sorting concerns just the rows
  // in view, so the number of requests stays at 2.
  await list.follow({ ...list.query, sort: { column: 'name' } })
  expect(ask).toHaveBeenCalledTimes(2)

  await list.readUnfiltered()
  const nothing = { branch_id: '~~nodata~~', status: 'no_status', text: 'no_text' }
  expect(ask).toHaveBeenLastCalledWith({ page: 3, size: 10, words: nothing, filtered: false, whole: false })
  // The unfiltered request left `chosen` as it was, so a search without an argument sends branches
  // 3 and 4 again, from page 1.
  await list.search()
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 1, words: { branch_id: [3, 4] } })
})

test('sends the text being typed only with the next page or search', async () => {
  const ask = vi.fn((_: Question) => ({ data: [{ id: 1 }], count: 25 }))
  const { list } = open(ask)
  await list.read()
  list.type('goa')
  expect(ask).toHaveBeenCalledTimes(1)
  // `text` comes from the copy made when the rows were requested, so typing does not change it.
  expect(list).toMatchObject({ text: '', filtered: false })
  await list.follow({ ...list.query, page: 2 })
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 2, words: { text: 'goa' } })
  expect(list).toMatchObject({ text: 'goa', filtered: true })
  list.type('goa east')
  await list.readUnfiltered()
  expect(ask.mock.lastCall![0]).toMatchObject({ words: { text: 'no_text' } })
  await list.search()
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 1, words: { text: 'goa east' } })
})

test('still describes the rows in view correctly after a page or search has failed', async () => {
  let isDown = false
  const ask = vi.fn((_: Question) => (isDown ? {} : { data: [{ id: 1 }], count: 25 }))
  const { list } = open(ask)
  await list.follow({ ...list.query, page: 2 })
  isDown = true
  // Until a request fails, badges count what is chosen now. Afterwards they count what applies to
  // the rows in view, which were loaded without a branch: 1 becomes 0.
  list.chosen.branch_id = [3]
  expect(list.badges).toMatchObject({ branch_id: 1 })
  await list.search()
  expect(list).toMatchObject({ failed: true, query: { page: 2 }, badges: { branch_id: 0 }, filtered: false })
  // Page 3 is remembered as missed while the query returns to page 2, whose rows are still shown.
  // `readAgain` then asks for page 3.
  await list.follow({ ...list.query, page: 3 })
  expect(list).toMatchObject({ failed: true, query: { page: 2 } })

  isDown = false
  await list.readAgain()
  expect(ask.mock.lastCall![0]).toMatchObject({ page: 3, words: { branch_id: [3] } })
  expect(list).toMatchObject({ failed: false, query: { page: 3 }, badges: { branch_id: 1 }, filtered: true })
})

// With 20 records and 10 per page, page 3 falls back to page 2. A missing or zero total gives no
// last page to go to, so the list falls back to page 1.
test.each([
  ['with a total', { data: [], count: 20 }, 2],
  ['without a total', { data: [] }, 1],
  ['after a 404', { data: [], count: 0 }, 1],
])('loads another page if a later one no longer exists, %s', async (_, gone, page) => {
  const rows = [{ id: 1 }]
  const ask = vi.fn((question: Question) => (question.page > 2 ? gone : { data: rows, count: 20 }))
  const { list } = open(ask)
  await list.follow({ ...list.query, page: 3 })
  expect(list).toMatchObject({ rows, count: 20, query: { page } })
  expect(ask.mock.calls.map(([asked]) => asked.page)).toEqual([3, page])
})

test('loads another page only once, and not for a page that exists or is no longer wanted', async () => {
  const ask = vi.fn((_: Question) => ({ data: [], count: 20 }))
  const { list } = open(ask)
  // The fallback page 2 is empty too, but no third request follows. Asking for page 2 directly
  // sends one request, as it is the last page for 20 records.
  await list.follow({ ...list.query, page: 3 })
  expect(ask).toHaveBeenCalledTimes(2)
  await list.follow({ ...list.query, page: 2 })
  expect(ask).toHaveBeenCalledTimes(3)
  // The search starts before page 3 has been answered, so the empty answer is outdated and
  // triggers no fallback: two more requests, not three.
  await Promise.all([list.follow({ ...list.query, page: 3 }), list.search()])
  expect(ask).toHaveBeenCalledTimes(5)
  expect(list.query.page).toBe(1)
})

test('counts an empty first page without a total as an empty list', async () => {
  const answers: object[] = [{ data: [] }, { data: [{ id: 1 }], count: 25 }, { data: null }]
  const { list } = open(() => answers.shift())
  await list.read()
  expect(list).toMatchObject({ failed: false, count: 0 })
  await list.read()
  // The known total of 25 must not survive here, since an empty first page means that nothing was
  // found.
  await list.search('goa')
  expect(list).toMatchObject({ failed: false, count: 0 })
})

test('keeps the known total if a page comes without one, and throws if an export would be incomplete', async () => {
  const all = [{ id: 1 }, { id: 2 }, { id: 3 }]
  const answers: object[] = [{ data: all.slice(2) }, { data: all.slice(2), count: 3 }, { data: all.slice(2) }]
  const ask = vi.fn((_: Question) => answers.shift())
  const { list } = open(ask)
  await list.read()
  expect(list).toMatchObject({ failed: true, count: undefined, rows: [] })
  await list.read()
  await list.read()
  expect(list).toMatchObject({ failed: false, count: 3 })

  // Two records are fewer than the known total of 3, so the first export throws. The second is
  // complete, and leaves the single row in view alone.
  answers.push({ data: all.slice(1) }, { data: all })
  await expect(list.readWhole()).rejects.toThrow('missing')
  expect(await list.readWhole()).toEqual(all)
  expect(ask.mock.lastCall![0]).toMatchObject({ whole: true })
  expect(list.rows).toHaveLength(1)
})

test('exports the rows in view, not those for filters and search text that were not applied yet', async () => {
  const ask = vi.fn((_: Question) => ({ data: [{ name: 'Goa' }, { name: 'Delhi' }], count: 2 }))
  const page = effectScope()
  const list = page.run(() =>
    useFilteredList({
      name: 'Branches',
      ask: async (question) => ({ data: ask(question) }),
      filters: [{ label: 'City', key: 'city', none: 'no_city' }],
      text: { key: 'text', none: 'no_text' },
      textOf: ({ name }) => name,
    }),
  )!
  afterThisTest(() => page.stop())
  await list.read()
  list.chosen.city = [3]
  list.type('go')
  // The request leaves out the city and the text, but the typed "go" already hides Delhi in the
  // table, so the export drops it as well.
  expect(await list.readWhole()).toEqual(list.rows)
  expect(list.rows).toEqual([{ name: 'Goa' }])
  expect(ask.mock.lastCall![0]).toMatchObject({ words: { city: 'no_city', text: 'no_text' } })

  // Not awaited on purpose: `readWhole` has to wait for this search and then export with its
  // filters.
  void list.search()
  await list.readWhole()
  expect(ask.mock.lastCall![0]).toMatchObject({ whole: true, words: { city: [3], text: 'go' } })
})

test('treats a response without a list as a failure, and keeps the rows', async () => {
  const answers = [{}, { data: [{ id: 1 }], count: 1 }, {}]
  const { list } = open(() => answers.shift())
  await list.read()
  expect(list).toMatchObject({ failed: true, count: undefined, rows: [] })
  await list.readAgain()
  expect(list).toMatchObject({ failed: false, count: 1 })
  await list.readAgain()
  expect(list).toMatchObject({ failed: true, rows: [{ id: 1 }] })
})

test('restores a search only if the user goes back to the page', async () => {
  const ask = vi.fn((_: Question) => ({ data: [], count: 0 }))
  history.pushState({}, '')
  const first = open(ask)
  first.list.chosen.branch_id = [3]
  await first.list.follow({ ...first.list.query, search: 'goa' })
  history.pushState({}, '')
  first.leave()

  const other = open(ask)
  expect(other.list.query.search).toBe('')
  const here = history.state
  history.back()
  // Going back takes effect later, so the list may only be opened again once the history state has
  // changed.
  await expect.poll(() => history.state).not.toEqual(here)
  other.leave()

  const again = open(ask)
  // `start` first asks for all records, then repeats the restored search, so the last call is the
  // filtered one.
  again.list.start()
  await settle()
  expect(ask.mock.lastCall![0]).toMatchObject({ words: { branch_id: [3], text: 'goa' }, filtered: true })
})
