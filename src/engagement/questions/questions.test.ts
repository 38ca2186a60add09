/*
 * Checks the pure functions behind questions: calculating and ordering scale ticks, turning an
 * answer into the strings to save, and grouping result rows by question.
 */
import { expect, test } from 'vitest'
import { answersGiven, askedQuestions } from './answering'
import type { QuestionType } from './question'
import { resultQuestions, type ResultRow } from './results'
import { orderTicks, scaleTicks, ticksOf } from './scale-ticks'

test.each([
  [1, 10, 3, ['1', '4', '7', '10']],
  [1, 10, 2, ['1', '3', '5', '7', '9', '10']],
  [10, 1, 2, ['10', '1']],
  [5, 5, 1, ['5', '5']],
  [0.1, 0.5, 0.1, ['0.1', '0.2', '0.30000000000000004', '0.4', '0.5']],
  [0, 999, 1, Array.from({ length: 1000 }, (_, tick) => String(tick))],
  [0, 1000, 1, null],
  [1, 5, 0, null],
  [1, 5, -1, null],
  [1e16, 1e16 + 100, 0.5, null],
])('calculates the ticks from %d to %d in steps of %d', (min, max, interval, ticks) => {
  expect(scaleTicks(min, max, interval)).toEqual(ticks)
})

test('accepts zero as a limit, but not an empty field', () => {
  expect(ticksOf({ min: 0, max: '2', interval: '1' })).toEqual(['0', '1', '2'])
  expect(ticksOf({ min: '', max: '2', interval: '1' })).toBeNull()
})

// Both "0.5" and "0.25" count as 0, so they stay in the order given.
test('orders ticks by their whole numbers only', () => {
  const ordered = (...texts: string[]) => orderTicks(texts, (text) => text)
  expect(ordered('10', '2', '-3', '7')).toEqual(['-3', '2', '7', '10'])
  expect(ordered('0.5', '0.25')).toEqual(['0.5', '0.25'])
})

// A scale answer is a position, so 2 gives "c". Ticked options come back in the order offered, not
// the order ticked.
test.each<[QuestionType, unknown, string[]]>([
  ['Scale', undefined, []],
  ['Scale', 0, ['a']],
  ['Scale', 2, ['c']],
  ['Multiple Choice', undefined, []],
  ['Multiple Choice', ['c', 'a'], ['a', 'c']],
  ['Single Choice', 'b', ['b']],
  ['Single Choice', 'd ', ['d ']],
  ['Text', '  ', []],
  ['Text', ' fine ', ['fine']],
])('returns the strings to save for a "%s" question with the answer %j', (question_type, value, given) => {
  const [asked] = askedQuestions([
    { id: 1, question: 'Q', question_type, answer_text: ['a', 'b', 'c', 'd '] },
  ])
  // Without a value, the question keeps its initial answer: an empty list for "Multiple Choice",
  // otherwise null.
  if (value !== undefined) asked!.answervalue = value as string
  expect(answersGiven(asked!)).toEqual(given)
})

test('groups the results by question, even if its rows are not next to each other', () => {
  // The ids 7 and "7" must land in the same group, and a null percentage becomes 0.
  const row = (question_id: number | string, answer_text: string, percentage: string | null = null) =>
    ({ question_id, answer_text, percentage, question: `Q${question_id}`, text_arr: null }) as ResultRow
  const questions = resultQuestions([row(7, 'a', '66.67'), row(7, 'b'), row(3, 'x'), row('7', 'c')])
  expect(questions.map(({ id, values }) => [id, values.map(({ text }) => text).join('')])).toEqual([
    [7, 'abc'],
    [3, 'x'],
  ])
  expect(questions[0]!.values.map(({ percentage }) => percentage)).toEqual([66.67, 0, 0])
})
