/*
 * Checks the rules for editing template tasks on plain objects, without a page or server. Keys
 * come from a running counter, so the tests take them from the objects instead of writing numbers.
 */
import { expect, test } from 'vitest'
import {
  editedTasks,
  inheritPlan,
  newPart,
  newTask,
  partFields,
  templateVersion,
  waitsFor,
  type StoredTask,
  type Task,
} from './parts'

const stored = (id: number, more: object = {}) =>
  ({
    id,
    name: `Task ${id}`,
    active: true,
    dependent_on: null,
    subtask_template: [],
    ...more,
  }) as unknown as StoredTask

// Each row holds a title, the loaded version, the mode, the tasks and the expected version.
// Several additions in one save still raise it by one: 3 becomes 4.
test.each<[string, number, 'add' | 'edit', Task[], number]>([
  ['a new template', 0, 'add', [newTask()], 1],
  [
    'several new tasks and subtasks',
    3,
    'edit',
    [newTask(), newTask(), { ...newTask(), id: 4, subtasks: [newPart()] }],
    4,
  ],
  ['only a new subtask', 3, 'edit', [{ ...newTask(), id: 4, subtasks: [newPart()] }], 4],
  ['only changed names', 3, 'edit', [{ ...newTask(), id: 4 }], 3],
])('sets the version after a save: %s', (_, loaded, mode, tasks, version) => {
  expect(templateVersion(loaded, mode, tasks)).toBe(version)
})

test('saves a dependency as soon as the other part has an id', () => {
  const tasks = editedTasks([stored(5), stored(6, { dependent_on: 5 }), stored(7, { active: false })])
  expect(tasks).toHaveLength(2)
  expect(partFields(tasks[1]!, tasks)).toMatchObject({ dependent_on: 5 })
  const added = newTask()
  // The new task has id 0, which is saved as null. Once a task with the same key has id 9, the
  // dependency resolves to 9.
  tasks[1]!.awaits = added.key
  expect(partFields(tasks[1]!, [...tasks, added])).toMatchObject({ dependent_on: null })
  expect(partFields(tasks[1]!, [...tasks, { ...added, id: 9 }])).toMatchObject({ dependent_on: 9 })
})

test('gives a named subtask the schedule of its task, unless it has its own', () => {
  const task = { ...newTask(), frequency: 'Daily' as const, start_time: ['09:00'] }
  const [unnamed, named, planned] = [
    newPart(),
    { ...newPart(), name: 'Sweep' },
    { ...newPart(), name: 'Mop', frequency: 'Weekly' as const },
  ]
  for (const part of [unnamed, named, planned]) inheritPlan(part, task)
  expect([unnamed, named, planned].map(({ frequency }) => frequency)).toEqual([null, 'Daily', 'Weekly'])
  // Changing the subtask's times must leave the task's alone, which fails if both share one array.
  named.start_time!.push('10:00')
  expect(task.start_time).toEqual(['09:00'])
})

test('recognises direct and indirect dependencies', () => {
  const [first, second, third] = [newPart(), newPart(), newPart()]
  second.awaits = first.key
  third.awaits = second.key
  const all = [first, second, third]
  // The third part reaches the first through the second. The first awaits 0, which is no part's
  // key, so its search ends with false.
  expect(all.map((part) => waitsFor(part, first.key, all))).toEqual([false, true, true])
})
