/*
 * Pins down that changes of terms are found by id, while terms missing from a contract are found
 * by wording.
 */
import { expect, test } from 'vitest'
import { droppedTerms, groupsWith, termChanges, type Term } from './terms'

/**
 * The wording follows from the id, so terms with equal ids are also worded alike here.
 */
const terms = (...ids: number[]): Term[] => ids.map((id) => ({ id, term: `Term ${id}` }))

test.each([
  ['the same terms', [3, 5], { changed: false, added_term: '', removed_term: '' }],
  ['one term instead of another', [5, 7], { changed: true, added_term: '7', removed_term: '3' }],
  ['more terms', [3, 5, 7, 8], { changed: true, added_term: '7,8', removed_term: '' }],
  ['no terms', [], { changed: false }],
])('returns what has changed if a record chooses %s', (_, chosen, said) => {
  expect(termChanges(terms(...chosen), terms(3, 5))).toEqual(said)
})

test.each([
  ['some are in common', terms(1), 'In the quotation, but not ticked here: "Term 2", "Term 3"'],
  ['all are in common', terms(1, 2, 3), ''],
  ['none are in common', [], ''],
])('names the terms of a quotation that its contract lacks if %s', (_, common, said) => {
  expect(droppedTerms([{ name: 'General', terms_and_conditions: terms(1, 2, 3) }], common)).toBe(said)
})

test('still offers the terms that a record has chosen', () => {
  const offered = [{ name: 'General', terms_and_conditions: terms(1, 2) }]
  const chosen = [
    { name: 'General', terms_and_conditions: terms(1) },
    { name: 'Taxes', terms_and_conditions: terms(9) },
  ]
  // Term 1 is already offered, so the chosen "General" group ends up empty and is left out. Term 9
  // is not offered, so its group is appended.
  expect(groupsWith(offered, chosen)).toEqual([...offered, chosen[1]])
})
