/*
 * Checks the answers report at two levels. Some tests call the functions behind the table and the
 * editor directly, on small entries built by the two helpers below. The others open a client,
 * operate the page through its visible labels, and then look at the requests sent or at the rows
 * that the client's backend holds. The steps of such a test build on each other, so their order
 * matters.
 */
import { expect, test } from 'vitest'
import type { AnswerLine } from '@/kit/answers/answer-lines'
import { cellText } from '@/kit/lists/record-rows'
import { openClient } from '../../../../test/client'
import { formOfLink } from '../task-form'
import { addedEntry, entryMerger, isShown, settled, withoutEntry } from './entries'
import { pivot, type Answered } from './pivot'

/**
 * Without `is_delete` the flag is undefined, which counts as not removed. One call makes one
 * entry, with an answer for each key.
 */
const entry = (answers: Record<string, string>, is_delete?: boolean) => ({
  form_data: Object.entries(answers).map(([field_name, ipval]) => ({
    field_name,
    field_type: 'Text',
    ipval,
    is_delete,
  })),
})
const task = (id: number, completed_form_data: Answered['completed_form_data'], others = {}): Answered => ({
  id,
  user_name: 'Imran',
  completion_date: '2026-03-04 17:30:00',
  form_data: [],
  completed_form_data,
  ...others,
})

test('lists answers one below the other, in the columns of their questions', () => {
  // Attic is marked as removed, so it gets no row and uses up no number: Cellar is 2. Task 2 has
  // no answers and adds nothing, and the numbering runs on into task 3. `constructor` stands for
  // questions named like a built-in property of objects, which must still be ordinary columns.
  const { rows, columns } = pivot([
    task(1, [entry({ Place: 'Roof' }), entry({ Place: 'Attic' }, true), entry({ Place: 'Cellar' })]),
    task(2, null),
    task(3, [entry({ Room: 'Hall', constructor: 'Otis' })], {
      user_name: '',
      assignes_list: ['Farah', 'Gopal'],
      completion_date: null,
    }),
  ])
  const texts = columns.map(({ text }) => text)
  expect(texts).toEqual(['S.No', 'Place', 'Room', 'constructor', 'Completed By', 'Completed At'])
  expect(rows.map((row) => columns.map((column) => cellText(column, row)))).toEqual([
    ['1', 'Roof', '', '', 'Imran', '2026-03-04'],
    ['2', 'Cellar', '', '', 'Imran', '2026-03-04'],
    ['3', '', 'Hall', 'Otis', 'Farah,Gopal', '-'],
  ])
  // Without rows even the fixed columns are left out.
  expect(pivot([task(2, [])])).toEqual({ rows: [], columns: [] })
})

// Ids may be whole numbers or strings of digits. A subtask of null is the same as none, but an
// empty string is refused.
test.each([
  [{ checklist_tasks_id: 7 }, true],
  [{ checklist_tasks_id: '7', checklist_subtasks_id: 3 }, true],
  [{ checklist_tasks_id: 7, checklist_subtasks_id: null }, true],
  [{ checklist_tasks_id: '7/../../users' }, false],
  [{ checklist_tasks_id: 7, checklist_subtasks_id: '..' }, false],
  [{ checklist_tasks_id: 7, checklist_subtasks_id: '' }, false],
  [{ checklist_tasks_id: 1.5 }, false],
  [{}, false],
  [null, false],
])('accepts a link to the answers of %j: %s', (form, valid) => {
  expect(formOfLink(JSON.stringify(form)) !== null).toBe(valid)
})

test('sends no request for a link that cannot be read', async () => {
  const client = await openClient('/dynamicFormAnswers?itemObj={')
  await client.see('This link is not valid')
  // `undefined` is what a missing task id would become in the path.
  expect(client.sent('GET', 'tapi/assigned_tasks_get/undefined/task_level_assign')).toEqual([])
})

test('corrects, adds and removes answers, and keeps what was typed when saving fails', async () => {
  const client = await openClient('/employee')
  const { backend } = client
  const form = backend.row('form_maintenance', { form_name: 'Machine room' })
  const { id } = backend
    .rows('assigned_tasks')
    .find((row) => row.checklist_tasks_id === form.checklist_tasks_id && row.completed_form_data)!
  // Reads the last answer of each saved entry, with its flags.
  const remarks = () => {
    const entries = backend.row('assigned_tasks', { id }).completed_form_data
    return (entries as AnswerLine[]).map(({ form_data }) => {
      const { ipval, is_delete, is_newlyAdd } = form_data.at(-1)!
      return [ipval, is_delete, is_newlyAdd]
    })
  }

  await client.goTo(`/dynamicFormAnswers?itemObj=${encodeURIComponent(JSON.stringify(form))}`)
  await client.click('Edit Imran Sheikh')
  const first = await client.beside('Temperature *')
  expect(first.offers('Remove')).toBe(false)
  await client.fill('Remarks', 'Oil on the floor')
  await client.click('Add')
  // The added entry is still empty, so its required field blocks the save until the entry is
  // removed.
  await client.click('Save')
  await client.see('Field is required')
  await client.click('Remove')
  client.fail('PUT', `tapi/assigned_tasks/${id}`)
  await client.click('Save')
  await client.see('Not saved')
  expect(await client.valueOf('Remarks')).toBe('Oil on the floor')
  await client.click('Save')
  await client.see('Answers saved')
  // The single row shows that the entry added and removed before saving never reached the backend.
  expect(remarks()).toEqual([['Oil on the floor', false, false]])
  await client.see('Oil on the floor')
})

test('focuses the answers whose pencil was pressed', async () => {
  const client = await openClient('/employee')
  const form = client.backend.row('form_maintenance', { form_name: 'Machine room' })
  await client.goTo(`/dynamicFormAnswers?itemObj=${encodeURIComponent(JSON.stringify(form))}`)
  // The second answers of a task whose first ones begin with 450.
  await (await client.beside('4 36')).click('Edit')
  await client.see('Save')
  expect((document.activeElement as HTMLInputElement).value).toBe('36')
})

test('keeps answers that others have changed or added in the meantime', () => {
  const read = [entry({ Place: 'Roof' }), entry({ Place: 'Cellar' })]
  // Entries added by different people are told apart by the `unique_ids` of their first answer.
  // Without these, both keys would be undefined and Hall would be dropped as already saved.
  const added = (place: string, unique_ids: string) => ({
    form_data: entry({ Place: place }).form_data.map((answer) => ({ ...answer, unique_ids })),
  })
  const merge = entryMerger(read)
  const mine = [entry({ Place: 'Attic' }), read[1]!, added('Yard', 'mine')]
  const now = [read[0]!, entry({ Place: 'Pit' }), added('Hall', 'theirs')]
  const places = (entries: AnswerLine[]) => entries.map(({ form_data }) => form_data[0]!.ipval)
  const merged = merge(mine, now)
  expect(places(merged)).toEqual(['Attic', 'Pit', 'Hall', 'Yard'])
  // Repeats the save as if the first attempt had been stored after all. Yard is recognised by its
  // key and not added twice.
  expect(places(merge(mine, merged))).toEqual(['Attic', 'Pit', 'Hall', 'Yard'])
  const disputed = [entry({ Place: 'Door' }), read[1]!]
  // Roof became Attic here and Door elsewhere, so the first merge throws. The merger remembers
  // this, and the same call then lets the editor's Attic win, so these two expectations cannot be
  // swapped.
  expect(() => merge(mine, disputed)).toThrow('Someone else has changed entry 1 in the meantime')
  expect(places(merge(mine, disputed))).toEqual(['Attic', 'Cellar', 'Yard'])
})

test('marks a saved entry as removed, and drops a new one completely', () => {
  const [first, second] = settled([entry({ Place: 'Roof' }), entry({ Place: 'Cellar' })])
  const added = addedEntry(task(1, [first!]))
  // Entries are found by identity, not by content, so the very objects from the list must be
  // passed.
  const left = withoutEntry([first!, second!, added], second!)
  expect(left.filter(isShown)).toEqual([first, added])
  // Cellar keeps its place in the list, because merging identifies saved entries by position.
  expect(settled(withoutEntry(left, added)).map(({ form_data }) => form_data[0])).toMatchObject([
    { ipval: 'Roof', is_delete: false },
    { ipval: 'Cellar', is_delete: true },
  ])
})
