/*
 * Tests the calculations behind the tenant form without a page or a backend: financial years, the
 * rows of companies, the opening of a saved tenant and the messages about missing values.
 */
import { expect, it } from 'vitest'
import { yearFrom, yearText, yearUntil } from './financial-year'
import {
  companyRows,
  formOf,
  newCompany,
  newTenant,
  tenantProblem,
  UNFIT_DOMAIN,
  type Tenant,
} from './tenant'

// Picking 2027-03-01 leads eleven months on to February 2028, a leap year, so the year ends on
// 29-02. From 2026-03-31 it ends in February 2027, on 28-02.
it.each([
  ['a start on the first', yearFrom('2026-04-01'), '01-04/31-03'],
  ['a start in the middle', yearFrom('2026-04-15'), '15-04/31-03'],
  ['a start before a leap February', yearFrom('2027-03-01'), '01-03/29-02'],
  ['a start before any other February', yearFrom('2026-03-31'), '31-03/28-02'],
  ['an end in the middle', yearUntil('2026-03-15'), '01-04/15-03'],
  ['an end at the end of a year', yearUntil('2026-12-31'), '01-01/31-12'],
  ['an end at the end of a month', yearUntil('2026-06-30'), '01-07/30-06'],
])('calculates a whole financial year from %s', (_, year, text) => {
  expect(yearText(year)).toBe(text)
})

it('lists known companies before new ones, which start with an email address', () => {
  // The ids start at 1, because 0 marks a company that is not saved yet.
  const stored = ['A', 'B'].map((name, id) => ({ ...newCompany('a@b.co'), id: id + 1, name }))
  const shown = companyRows(3, stored, 'x@y.co').map(({ id, email }) => [id, email])
  expect(shown).toEqual([
    [1, 'a@b.co'],
    [2, 'a@b.co'],
    [0, 'x@y.co'],
  ])
  // A number below that of the stored companies shortens the list.
  expect(companyRows(1, stored, '')).toHaveLength(1)
})

it('opens a tenant without a type as a single company with the values of the tenant', () => {
  const tenant = { ...newTenant(), client_type: '', noof_companies: null, country: 'IN', currency: 'INR' }
  // The company was saved with PT, but a single company takes its country from the tenant, here
  // IN.
  const { isGroup, companies } = formOf(tenant as unknown as Tenant, [
    { ...newCompany(), id: 7, country: 'PT' },
  ])
  expect(isGroup).toBe(false)
  expect(companies).toMatchObject([{ id: 7, country: 'IN', currency: 'INR' }])
})

const year = { financial_year: '01-04/31-03' }
/**
 * A form without problems. Each case below spoils one part of it, and the empty change proves that
 * the rest passes.
 */
const whole = { email: 'a@b.co', sub_domain: 'north', companies: [{ ...newCompany(), ...year }] }

it.each([
  [{ companies: [newCompany()] }, 'please fill financialyear!'],
  [{ isGroup: true, companies: [...whole.companies, newCompany()] }, 'please fill financialyears!'],
  [{ email: '' }, 'Please fill all mandatory fields!'],
  [{ sub_domain: '  ' }, 'Please fill Subdomain!'],
  [{ sub_domain: ' Admin ' }, "Can't choose admin as Sub-Domain!"],
  [{ sub_domain: 'north works' }, UNFIT_DOMAIN],
  [{}, null],
])('reports what is missing or not allowed: %o', (changes, problem) => {
  expect(tenantProblem({ ...newTenant(), ...whole, ...changes })).toBe(problem)
})
