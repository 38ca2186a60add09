import { expect, it, test } from 'vitest'
import type { FirstSheet, SheetValue } from '@/kit/values/sheets'
import { openClient } from '../../../../test/client'
import { createBackend } from '../../../../backend/backend'
import { monthlyShare, type Payroll, type PayrollEmployee } from './payroll'
import { PAYROLL_HEADINGS, planPayrollUpload } from './payroll-upload'

test.each([
  [1200, '100.00'],
  ['1000', '83.33'],
  [10, '0.83'],
  ['1000.02', '83.34'],
  ['', '0.00'],
  ['1.2.3', '0.00'],
])('a twelfth of %s is %s', (annual, monthly) => expect(monthlyShare(annual)).toBe(monthly))

const person = (id: number, name: string, email: string) =>
  ({ id, name, last_name: null, email, designation: 7 }) as PayrollEmployee
const employees = [
  person(1, 'Asha', 'asha@acme.co'),
  person(2, 'Ravi', 'Ravi@Acme.co '),
  person(3, 'Ravi', 'ravi.k@acme.co'),
  person(4, 'Tara', 'tara@acme.co'),
]
const paid = (id: number) => {
  const { name: employee, email } = employees.find((one) => one.id === id)!
  return { id: 90 + id, employee_id: id, employee, email } as Payroll
}

const names = ['employee', 'email', 'annualctc', 'annualsalaryincentive', 'effectivefromdate']
const row = (employee: string | null, email: string | null, more: Record<string, SheetValue> = {}) => ({
  ...{ employee, email, annualctc: 1000, annualsalaryincentive: 0, effectivefromdate: new Date(2026, 3, 1) },
  ...more,
})
const sheet = (rows: Record<string, SheetValue>[], without = ''): FirstSheet => ({
  headings: [],
  names: names.filter((name) => name !== without),
  rows: rows.map((cells, index) => ({ number: index + 2, cells })),
})

test('a workbook is refused by the first check that one of its rows does not pass', () => {
  const ravi = row('Ravi', 'ravi@acme.co')
  const empty = { annualctc: null }
  const cases: [string, FirstSheet, string, string][] = [
    ['a column is missing', sheet([], 'email'), 'Please fill the Mandatory Fields', 'Missing Columns: email'],
    ['paid by name', sheet([row('?', '?'), row(' ASHA', 'new@acme.co')]), 'Payroll already exist', 'Row 3'],
    ['paid by e-mail', sheet([row('Tara', 'ASHA@acme.co ')]), 'Payroll already exist', 'Row 2'],
    ['an unknown name', sheet([ravi, row('Ravindra', 'ravi@acme.co')]), 'Emplyoee is not available', 'Row 3'],
    ['no name', sheet([row(null, 'ravi@acme.co')]), 'Emplyoee is not available', 'Row 2: empty'],
    ['an unknown e-mail', sheet([row('Ravi', 'r@acme.co', empty)]), 'Email is not available', 'r@acme.co'],
    ["another's e-mail", sheet([row('Ravi', 'tara@acme.co')]), 'Email is not available', 'tara@acme.co'],
    ['an empty cell', sheet([ravi, row('Tara', 'tara@acme.co', empty)]), 'Please fill the M', 'annualctc (row 3)'],
    ['no date', sheet([{ ...ravi, effectivefromdate: 'soon' }]), 'Please fill the M', 'effectivefromdate (row 2)'],
    ['nothing to pay', sheet([{ ...ravi, annualctc: 0 }]), 'nil', 'Row 2'],
  ]
  for (const [why, given, refusal, detail] of cases) {
    expect(planPayrollUpload(given, [paid(1)], employees, '5'), why).toEqual({
      refusal: expect.stringContaining(refusal),
      details: [expect.stringContaining(detail)],
    })
  }
})

test('each employee is stored once, those of one name apart, and rows without pay are left out', () => {
  const rows = [
    row('ravi ', 'RAVI@acme.co'),
    row('Ravi', 'ravi@acme.co', { annualctc: 5 }),
    row('Tara', 'tara@acme.co', { annualctc: '12 lakh' }),
  ]
  // The other Ravi is paid already.
  expect(planPayrollUpload(sheet(rows), [paid(3)], employees, '5')).toEqual({
    records: [
      {
        ...{ employee_id: 2, designation_id: 7, email: 'Ravi@Acme.co ', entity: '5', from_date: '2026-04-01' },
        ...{ annual_ctc: 1000, monthly_ctc: '83.33' },
        ...{ annual_salary_incentive: 0, monthly_salary_incentive: '0.00' },
      },
    ],
    leftOut: { refusal: 'nil', details: [expect.stringContaining('Row 4')] },
  })
})
