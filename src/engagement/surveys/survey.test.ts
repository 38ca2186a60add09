/*
 * Checks the rules for answering a survey by changing a few fields at a time in one that can be
 * answered.
 */
import { expect, test } from 'vitest'
import { canAnswer, type Survey } from './survey'

/**
 * Can be answered by user 7 on 2026-03-10, which is its last day.
 */
const open = {
  publish: 1,
  users: [3, 7],
  frequency: 'Once',
  answer_count: 0,
  from_date: '2026-03-01',
  to_date: '2026-03-10',
} as Survey

test.each<[string, Partial<Survey>, boolean]>([
  ['on its last day', {}, true],
  ['after an answer', { answer_count: 1 }, false],
  ['after an answer, any number of times', { answer_count: 4, frequency: 'Multiple' }, true],
  ['after its end', { to_date: '2026-03-09' }, false],
  [
    'after an end that was moved',
    { to_date: '2026-03-09', extended_flag: 1, extended_date: '2026-03-11' },
    true,
  ],
  ['after an end that was moved to an earlier day', { extended_flag: 1, extended_date: '2026-03-09' }, false],
  ['without an end', { to_date: '' }, true],
  ['before its first day', { from_date: '2026-04-01', to_date: null }, true],
  ['unpublished', { publish: 0 }, false],
  ['sent to others', { users: [3] }, false],
])('decides whether a survey can be answered: %s', (_, differences, can) => {
  // The user is the text '7' while the survey lists the number 7, so this also checks that ids
  // match across types.
  expect(canAnswer({ ...open, ...differences }, '7', '2026-03-10')).toBe(can)
})
