/*
 * Checks the rules for working on a ticket: when it counts as done, whose turn it is, who can be
 * chosen, and how planned parts are ordered and saved. These tests call the functions directly
 * with small hand-made rows. The last test drives a client through putting a ticket on hold and
 * then reads the changed row from its backend.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import type { Allocation, Ticket } from '../tickets/ticket'
import { finishOf, isDone, isTurnOf } from './closing-rule'
import { offeredUsers } from './offered-users'
import { newParts, plannedParts } from './ordered-parts'

/**
 * Without overrides, this is a part of person 1 that calls for everyone to finish. The cast hides
 * the fields left out, so code that starts to read another field gets undefined here without a
 * type error.
 */
const part = (more: Partial<Allocation>) => ({ assigned_to: 1, assigned_status: 1, ...more }) as Allocation

// After the name, each case lists the rows, how many parts are completed, the expected rule and
// whether the ticket is done. A single row with status 0 is enough for "anyone", even beside a row
// with 1. With "all", two rows need two completions.
test.each([
  ['no one has a part', [], 0, 'anyone', true],
  ['anyone closes', [part({ assigned_status: 0 }), part({})], 1, 'anyone', true],
  ['all close, one is missing', [part({}), part({})], 1, 'all', false],
  ['all have closed', [part({}), part({})], 2, 'all', true],
  ['a sequence without a rule', [part({ assigned_status: null, sequence_status: true })], 0, 'all', false],
  ['parts saved when it was raised', [part({ assigned_status: null }), part({})], 0, 'atOnce', true],
])('decides when a ticket is done: %s', (_, rows, completed, finish, done) => {
  expect(finishOf(rows)).toBe(finish)
  expect(isDone(rows, completed)).toBe(done)
})

/** Returns a part with values of types other than declared, as the server may send them. */
const written = (more: object) => part(more as Partial<Allocation>)

// The text "0" is truthy in JavaScript and `true` is not strictly equal to 1, so neither a plain
// truth test nor a comparison with 1 would pass both cases.
test.each<[string, (flag: 0 | 1) => unknown]>([
  ['texts', String],
  ['true and false', Boolean],
])('recognises a rule that the server sends as %s', (_, as) => {
  expect(finishOf([written({ assigned_status: as(1) })])).toBe('all')
  expect(finishOf([written({ assigned_status: as(0) })])).toBe('anyone')
  expect(isTurnOf([written({ assigned_status: as(1), sequence_status: as(1) })], 2, 1)).toBe(false)
  expect(isTurnOf([written({ assigned_status: as(1), sequence_status: as(0) })], 2, 1)).toBe(true)
})

test('lets people finish one after another in a fixed order, otherwise at any time', () => {
  expect(isTurnOf([part({ sequence_status: true })], 2, 1)).toBe(false)
  // The ids are a number and a text here, and still have to count as the same person.
  expect(isTurnOf([part({ sequence_status: true })], 2, '2')).toBe(true)
  expect(isTurnOf([part({ task: 'Design' })], 2, 1)).toBe(true)
})

test('offers a ticket to the people of its service and its own persons in charge, but to its raiser only as one of these', () => {
  const users = [1, 2, 3, 4].map((id) => ({ id, name: `User ${id}` }))
  // Persons 1 and 2 are in both lists but may be offered only once. Person 9 has no entry in
  // `users` and must not appear.
  const service = { person_incharge: [2, 1], secondary_users: [3, 2, 1, 9] }
  const ids = (raised_by: number, onPage: boolean, person_incharge?: number[]) =>
    offeredUsers(service, users, { raised_by, person_incharge }, onPage).map(({ id }) => id)
  expect(ids(1, false)).toEqual([2, 3])
  expect(ids(1, true)).toEqual([2, 1, 3])
  // Person 3 is only a secondary user, so as the raiser they are left out even on the page, unlike
  // person 1 above.
  expect(ids(3, true)).toEqual([2, 1])
  // Of the ticket's own persons in charge, 4 is added at the end, 1 is already offered and 9 is
  // unknown. Raiser 3 is left out.
  expect(ids(3, false, [4, 1, 9])).toEqual([2, 1, 4])
  expect(ids(4, false, [4])).toEqual([2, 1, 3])
  expect(ids(4, true, [4])).toEqual([2, 1, 3, 4])
})

test('saves named tasks in the order of their dependencies, and rejects a broken chain', () => {
  /**
   * Returns who gets a part, in the order of the parts. Person 1 has the first task, person 2 the second, and
   * so on.
   */
  const stored = (...waitsFor: number[]) => {
    const users = waitsFor.map((_, index) => index + 1)
    const tasks = plannedParts('tasks', [], [], users).map((part, index) => ({
      ...part,
      assigneeId: index + 1,
      dependentOn: waitsFor[index]!,
    }))
    const parts = newParts({ ticket: { id: 5 } as Ticket, users, rule: 1, sequence: [], tasks, entity: 1 })
    // A text instead of parts is the reason for a refusal. Its wording is not checked here.
    return typeof parts === 'string' ? 'refused' : parts.map(({ assigned_to }) => assigned_to)
  }
  expect(stored(0, 1, 2)).toEqual([1, 2, 3])
  expect(stored(0, 3, 1, 2)).toEqual([1, 3, 4, 2])
  expect(stored(0, 1, 1), 'two depend on the same task').toBe('refused')
  expect(stored(0, 2, 1), 'the second depends on itself').toBe('refused')
  // The four values all differ, so looking for duplicates would not find this. Starting from task
  // 1, only task 4 can follow, and tasks 2 and 3 are never reached.
  expect(stored(0, 3, 2, 1), 'two depend on each other').toBe('refused')
})

test('shows the saved parts in their order', () => {
  const part = { id: 1, ticket_no: 'TKT-1001', task: 'Buy lamps' }
  // The rows are in reverse order and their numbers are texts, so the result has to come from
  // these values and not from the order of the rows.
  const stored = [
    { ...part, assigned_to: 8, sequence_order: '2', dependent_on: '1' },
    { ...part, assigned_to: 7, sequence_order: '1', dependent_on: '0' },
  ]
  for (const order of ['sequence', 'tasks'] as const)
    expect(plannedParts(order, stored, [], []).map(({ assigneeId }) => assigneeId)).toEqual([7, 8])
})

test('keeps the planned order when people join or leave', () => {
  // The plan puts 8 before 7, the opposite of the order in which the people are passed below. A
  // result that followed the people would fail.
  const planned = plannedParts('sequence', [], [], [7, 8]).map((part, index) => ({
    ...part,
    assigneeId: [8, 7][index]!,
  }))
  const people = (...ids: number[]) =>
    plannedParts('sequence', [], planned, ids).map(({ sequence, assigneeId }) => [sequence, assigneeId])
  const both = [
    [1, 8],
    [2, 7],
  ]
  expect(people(7, 8)).toEqual(both)
  expect(people(7, 8, 9)).toEqual([...both, [3, null]])
  expect(people(7)).toEqual([[1, 7]])
  // Person 8's place becomes empty but is kept, so 7 stays second. The new person 9 is not put
  // there automatically.
  expect(people(7, 9)).toEqual([
    [1, null],
    [2, 7],
  ])
})

test("begins with the action that was chosen on the ticket's card, but only once", async () => {
  const client = await openClient('/show_list', { as: 'manager' })
  await client.click('Upcoming')
  await client.click('Hold TKT-1010')
  await client.fill('Comments', 'No paint')
  await client.click('Submit')
  await client.see('Ticket Updated Successfully')
  await client.see('Reopen')
  // `offers` looks at the page at once, so the test first waits for "Reopen", which shows that the
  // changed ticket has arrived. A form still open for "Hold" would offer "Submit" here.
  expect(client.offers('Submit')).toBe(false)
  expect(client.backend.row('tickets', { id: 10 })).toMatchObject({ hold_comments: 'No paint' })
})
