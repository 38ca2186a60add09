/*
 * Checks the rules for ticking taxes on plain objects, without a page. The toggles change the
 * taxes in place, so each test starts with a new set and the steps within it add up.
 */
import { expect, it } from 'vitest'
import { taxRows, toggleTaxBox, toggleTaxColumn, type OfferedTax } from './tax-boxes'

/**
 * Two indirect taxes, a direct one and one without a type, which counts as not indirect. Only the
 * first starts with a tick.
 */
const offered = (): OfferedTax[] =>
  ['Indirect', 'Indirect', 'Direct', null].map((tax_rate_type, index) => ({
    id: index + 1,
    tax_name: `Tax ${index + 1}`,
    taxes_agency_name: 'Central',
    tax_rate_type,
    is_included_in_po: index === 0,
    to_be_added_in_cogs: null,
  }))

/**
 * Writes each tax as two digits, purchase orders first: '10' is ticked for these but not for the
 * cost of goods.
 */
const ticked = (taxes: OfferedTax[]) =>
  taxRows(taxes, 7).map((row) => [row.is_included_in_po, row.to_be_added_in_cogs].map(Number).join(''))

it('ticks each box for only one indirect tax, but for any number of other taxes', () => {
  const taxes = offered()
  expect(ticked(taxes)).toEqual(['10', '00', '00', '00'])
  toggleTaxBox(taxes, taxes[2]!, 'is_included_in_po', true)
  toggleTaxBox(taxes, taxes[0]!, 'to_be_added_in_cogs', true)
  // Takes the tick from tax 1 in this column only: its other box stays ticked, hence '01'.
  toggleTaxBox(taxes, taxes[1]!, 'is_included_in_po', true)
  expect(ticked(taxes)).toEqual(['01', '10', '10', '00'])
  toggleTaxBox(taxes, taxes[0]!, 'is_included_in_po', false)
  expect(ticked(taxes)).toEqual(['01', '00', '10', '00'])
})

it('ticks a column except for indirect taxes, and clears all of it', () => {
  const taxes = offered()
  // Tax 1 keeps the tick it had, because ticking a column skips indirect taxes and does not clear
  // them.
  toggleTaxColumn(taxes, 'is_included_in_po', true)
  expect(ticked(taxes)).toEqual(['10', '00', '10', '10'])
  toggleTaxColumn(taxes, 'is_included_in_po', false)
  expect(ticked(taxes)).toEqual(['00', '00', '00', '00'])
})
