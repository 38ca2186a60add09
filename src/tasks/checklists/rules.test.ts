/*
 * Checks the rules of the checklist editor and its landing page by calling plain functions,
 * without mounting a page. The action and hint tests start from one shared editor state and
 * override only what a case is about, so a changed default there affects most expectations. The
 * remaining tests pass dates or a blank question straight to the function and compare the result.
 */
import { expect, test } from 'vitest'
import { blankLine, missingFields } from './form-lines'
import { firstPeriod } from './landing-dates'
import { assignmentHint, subtaskChoices, taskChoices, type EditedRow, type EditorState } from './row-actions'

const editor: EditorState = { type: 'process', isViewed: false, mayEdit: true, hasLifts: false }
const stored: EditedRow = { id: 3, frequency: 'Weekly', assignes: [7] }

const titles = (choices: { title: string }[]) => choices.map(({ title }) => title)

// Each case holds a name, a row, the changes to `editor` and the titles in their exact order. An
// id of 0 leaves only "Inactivate", because the other actions need a saved row. For the case task,
// `subtask_status: true` becomes 1 and so removes "Set SLA".
test.each<[string, EditedRow, Partial<EditorState>, string[]]>([
  [
    'a planned task',
    stored,
    { hasLifts: true },
    [
      'Show SubTasks',
      'Visit Reference',
      'Frequency :(Weekly)',
      'Assign To',
      'Set Form',
      'Reassign',
      'Assign kpi',
      'Inactivate',
    ],
  ],
  ['a task that is not saved yet', { id: 0 }, {}, ['Inactivate']],
  [
    'a task whose plan a template has fixed',
    { ...stored, assignes: [], default_frequency: 1 },
    {},
    ['Show SubTasks', 'Set Form', 'Assign kpi', 'Inactivate'],
  ],
  [
    'a case task with subtasks',
    { id: 3, subtask_status: true },
    { type: 'case' },
    ['Show SubTasks', 'To Assign', 'Set Form', 'Assign kpi', 'Inactivate'],
  ],
  [
    'a role-based task that is only viewed',
    { id: 3 },
    { type: 'responsibility', isViewed: true },
    ['Show SubTasks', 'Set Frequency', 'Set Form', 'Assign kpi'],
  ],
  ['a user without the right to edit', stored, { mayEdit: false }, ['Show SubTasks']],
])('offers the right actions for %s', (_, row, state, expected) => {
  expect(titles(taskChoices(row, { ...editor, ...state }))).toEqual(expected)
})

test('offers to assign a subtask only when it has a frequency', () => {
  const choice = subtaskChoices({ id: 4 }, editor).find(({ action }) => action === 'assign')
  expect(choice).toMatchObject({ title: 'Set Frequency First', disabled: true })
  // A subtask of a case keeps "Set SLA" whatever its `subtask_status` is, whereas a task with
  // status 1 loses it.
  expect(titles(subtaskChoices({ id: 4, subtask_status: 1 }, { ...editor, type: 'case' }))).toContain(
    'Set SLA',
  )
})

test('says how to assign tasks, or which ones no one has yet', () => {
  const fresh = { id: 3, stored: 'Count the cash' }
  const unsaved = { id: 0, stored: '' }
  const hint = (rows: Parameters<typeof assignmentHint>[0], state: Partial<EditorState> = {}) =>
    assignmentHint(rows, { ...editor, ...state })
  // The unsaved row is not counted, so all saved rows are free and the instruction appears instead
  // of a list of names.
  expect(hint([fresh, unsaved])).toContain('choose "Set Frequency", then "Assign To"')
  expect(hint([{ ...fresh, frequency: 'Weekly' }, unsaved])).toContain('choose "Assign To"')
  // Any one of an assignee, subtasks or a fixed plan means that a row is not free. With `fresh`,
  // one of two saved rows is free and gets named; alone, none is free and the hint is empty.
  for (const fields of [stored, { id: 4, subtask_status: true }, { id: 4, default_frequency: 1 }]) {
    const other = { ...fields, stored: 'Post the letters' }
    expect(hint([fresh, other])).toBe('Not assigned yet: Count the cash')
    expect(hint([other])).toBe('')
  }
  expect(hint([unsaved])).toBe('')
  expect(hint([fresh], { type: 'responsibility' })).toBe('')
  expect(hint([fresh], { isViewed: true })).toBe('')
})

test('includes the earliest date of the checklists in the initial period', () => {
  const today = '2027-03-15'
  expect(firstPeriod(null, today)).toEqual({ from: '2027-01-01', to: '2027-03-31' })
  expect(firstPeriod('2026-11-04', today)).toEqual({ from: '2026-11-04', to: '2027-03-31' })
  // A date after today starts the period today and extends it to the end of that date's month.
  expect(firstPeriod('2027-05-02', today)).toEqual({ from: today, to: '2027-05-31' })
})

test('requires each question to have a name, a type and, for a list, its options', () => {
  expect(missingFields(blankLine())).toEqual(['field_name', 'field_type'])
  // Options are only missing once the type is "List"; the blank line above does not report them.
  expect(missingFields({ ...blankLine(), field_name: 'Colour', field_type: 'List' })).toEqual(['option_list'])
  expect(
    missingFields({ ...blankLine(), field_name: 'Done', field_type: 'Yes/No', yes_no: 'Yes,No' }),
  ).toEqual([])
})
