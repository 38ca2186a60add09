/*
 * Tests how lines of ticket visits are converted between the form and their saved shape, and which
 * categories remain for later lines.
 */
import { expect, it } from 'vitest'
import { blankVisit, categoryChoices, editedLine, storedLine } from './definition-lines'

/**
 * The ids are 1, 2 and 3. As single digits they can be joined, so '13' below stands for Breakdown
 * and Repair.
 */
const categories = ['Breakdown', 'Service', 'Repair'].map((tcatg, index) => ({ id: index + 1, tcatg }))

it.each([
  ['the first line offers all', [null], ['123']],
  ['a line leaves out what earlier lines have taken', [2, 1, null], ['123', '13', '3']],
  ['a category taken twice leaves the later line without it', [2, 2], ['123', '13']],
  ['nothing is left when all are taken', [1, 2, 3, null], ['123', '23', '3', '']],
  ['ids are the same as texts', ['1', null], ['123', '23']],
])('%s', (_, taken, offered) => {
  // Only the category matters to the choice; the rest of the line stays blank.
  const lines = taken.map((type_id) => ({ ...blankVisit(), type_id }))
  const choices = categoryChoices(lines, categories)
  expect(choices.map((choice) => choice.map(({ id }) => id).join(''))).toEqual(offered)
})

it.each([
  ['', 0],
  ['10', 10],
  ['ten', null],
])('saves the days "%s" as %s', (amc_date_add, days) => {
  // An empty text becomes 0 because Number('') is 0, whereas 'ten' gives NaN and is saved as null.
  expect(storedLine({ ...blankVisit(), amc_date_add }, 4)).toMatchObject({ policy_id: 4, amc_date_add: days })
})

it('reads flags that are saved as numbers', () => {
  // The nulls also check the defaults of the form: an empty list and an empty text.
  const stored = { visit_type_id: 1, frequency_ids: null, mandatory_flag: 1, amc_date_add: null }
  expect(editedLine(stored)).toEqual({ type_id: 1, frequency_id: [], mandatory_flag: true, amc_date_add: '' })
})
