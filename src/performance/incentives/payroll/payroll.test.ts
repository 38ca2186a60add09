/*
 * Checks payroll from the calculation up to the pages. The first tests call monthlyShare and
 * planPayrollUpload directly, with a few made-up employees and sheets. The later ones operate the
 * pages through a client and then read the records from the backend behind it, because a message
 * on the page does not prove what was stored. Several of them make a request fail or lose its
 * response, to show that a repeated attempt leaves one record and not two.
 */
import { expect, it, test } from 'vitest'
import { makeSheet, type FirstSheet, type SheetValue } from '@/kit/values/sheets'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { monthlyShare, type Payroll, type PayrollEmployee } from './payroll'
import PayrollAdd from './PayrollAdd.vue'
import { PAYROLL_HEADINGS, planPayrollUpload } from './payroll-upload'

// The share is rounded to two places, halves upwards: 1000.02 is 100002 hundredths, and 100002 /
// 1200 = 83.335 gives 83.34. Empty or malformed text counts as zero instead of throwing.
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
/**
 * Two employees are called Ravi, so the name alone cannot tell them apart. The capitals and the
 * space at the end of one address show that the comparison ignores both.
 */
const employees = [
  person(1, 'Asha', 'asha@acme.co'),
  person(2, 'Ravi', 'Ravi@Acme.co '),
  person(3, 'Ravi', 'ravi.k@acme.co'),
  person(4, 'Tara', 'tara@acme.co'),
]
/**
 * Without an end date the record still applies on any day, so the employee cannot be added again.
 */
const paid = (id: number, to_date: string | null = null) => {
  const { name: employee, email } = employees.find((one) => one.id === id)!
  return { id: 90 + id, employee_id: id, employee, email, to_date } as Payroll
}

const names = ['employee', 'email', 'annualctc', 'annualsalaryincentive', 'effectivefromdate']
/**
 * The defaults describe a row that can be paid from 1 April 2026, as months count from 0. A test
 * overrides just the cell it is about.
 */
const row = (employee: string | null, email: string | null, more: Record<string, SheetValue> = {}) => ({
  employee,
  email,
  annualctc: 1000,
  annualsalaryincentive: 0,
  effectivefromdate: new Date(2026, 3, 1),
  ...more,
})
/**
 * Numbering begins at 2 because the headings take up row 1. The parameter `without` removes a
 * column from the names but leaves its cells, since the check for missing columns looks at the
 * names alone.
 */
const sheet = (rows: Record<string, SheetValue>[], without = ''): FirstSheet => ({
  headings: [],
  names: names.filter((name) => name !== without),
  rows: rows.map((cells, index) => ({ number: index + 2, cells })),
})

test('rejects an uploaded sheet at the first check that one of its rows fails', () => {
  const ravi = row('Ravi', 'ravi@acme.co')
  // The case of the unknown address has this gap as well, which shows that people are checked
  // before empty cells.
  const empty = { annualctc: null }
  // Asha is the one already paid. In the second case row 2 is unknown, yet row 3 is reported,
  // because the check for existing payrolls goes through all rows before the check for unknown
  // names begins.
  const cases: [string, FirstSheet, string, string][] = [
    ['a column is missing', sheet([], 'email'), 'Please fill the Mandatory Fields', 'Missing Columns: email'],
    ['paid by name', sheet([row('?', '?'), row(' ASHA', 'new@acme.co')]), 'Payroll already exist', 'Row 3'],
    ['paid by e-mail', sheet([row('Tara', 'ASHA@acme.co ')]), 'Payroll already exist', 'Row 2'],
    ['an unknown name', sheet([ravi, row('Ravindra', 'ravi@acme.co')]), 'Emplyoee is not available', 'Row 3'],
    ['no name', sheet([row(null, 'ravi@acme.co')]), 'Emplyoee is not available', 'Row 2: empty'],
    ['an unknown e-mail', sheet([row('Ravi', 'r@acme.co', empty)]), 'Email is not available', 'r@acme.co'],
    ["another's e-mail", sheet([row('Ravi', 'tara@acme.co')]), 'Email is not available', 'tara@acme.co'],
    [
      'an empty cell',
      sheet([ravi, row('Tara', 'tara@acme.co', empty)]),
      'Please fill the M',
      'annualctc (row 3)',
    ],
    ['nothing to pay', sheet([{ ...ravi, annualctc: 0 }]), 'nil', 'Row 2'],
  ]
  for (const [why, given, refusal, detail] of cases) {
    // The list must have exactly one detail, so a message about a second row would also fail the
    // test.
    expect(planPayrollUpload(given, [paid(1)], employees, '5'), why).toEqual({
      refusal: expect.stringContaining(refusal),
      details: [expect.stringContaining(detail)],
    })
  }
})

test('names the cells of an uploaded sheet that contain no date', () => {
  const dated = (day: string) => row('Ravi', 'ravi@acme.co', { effectivefromdate: day })
  const plan = (day: string) => planPayrollUpload(sheet([dated(day)]), [], employees, '5')
  // A single faulty row puts its message into the refusal itself, without a list of details.
  expect(plan('soon')).toEqual({ refusal: 'Row 2, Effective From Date: soon is not a date' })
  expect(plan('1-Apr-26')).toMatchObject({ records: [{ from_date: '2026-04-01' }] })
})

test('finds an employee whose name contains another kind of apostrophe in the sheet', () => {
  const ana = person(5, "Ana D'Souza", 'ana@acme.co')
  expect(planPayrollUpload(sheet([row('Ana D’Souza', 'ana@acme.co')]), [], [ana], '5')).toMatchObject({
    records: [{ employee_id: 5 }],
  })
  // With the wrong address the name must still be recognised, otherwise the refusal would say that
  // the employee is unknown.
  expect(planPayrollUpload(sheet([row('Ana D’Souza', 'anna@acme.co')]), [], [ana], '5')).toMatchObject({
    refusal: 'Email is not available',
  })
})

test('saves each employee once, even if two have the same name, and leaves out rows without pay', () => {
  // These become rows 2 to 5. Row 3 is the same Ravi as row 2, and the amount in row 4 is not a
  // number. Asha begins on 1 May, after her last record ended on 30 April, so she is free to be
  // added.
  const rows = [
    row('ravi ', 'RAVI@acme.co'),
    row('Ravi', 'ravi@acme.co', { annualctc: 5 }),
    row('Tara', 'tara@acme.co', { annualctc: '12 lakh' }),
    row('Asha', 'asha@acme.co', { annualctc: '12,00,000', effectivefromdate: new Date(2026, 4, 1) }),
  ]
  // The other Ravi is already on the payroll. Asha was until the day before.
  const payrolls = [paid(3), paid(1, '2026-04-30'), paid(1, '2026-02-28')]
  // The stored address is expected with its space, not the one from the sheet. The fault in row 4
  // comes before the repeat in row 3, because faults are listed first.
  expect(planPayrollUpload(sheet(rows), payrolls, employees, '5')).toEqual({
    records: [
      {
        employee_id: 2,
        designation_id: 7,
        email: 'Ravi@Acme.co ',
        entity: '5',
        from_date: '2026-04-01',
        annual_ctc: 1000,
        monthly_ctc: '83.33',
        annual_salary_incentive: 0,
        monthly_salary_incentive: '0.00',
      },
      expect.objectContaining({ employee_id: 1, annual_ctc: '1200000', monthly_ctc: '100000.00' }),
    ],
    leftOut: {
      refusal: 'nil',
      details: [
        expect.stringContaining('Row 4, Annual_CTC "12 lakh"'),
        'Row 3: Ravi is already in an earlier row',
      ],
    },
  })
  // Without a faulty amount the refusal has the other wording, and the first Ravi row is still
  // planned.
  expect(planPayrollUpload(sheet(rows.slice(0, 2)), payrolls, employees, '5')).toMatchObject({
    leftOut: { refusal: 'Some rows were left out', details: [expect.stringContaining('Row 3')] },
  })
})

/**
 * Reads the backend anew on each call, so a test can compare the records before and after a step.
 */
const payrollOf = (backend: ReturnType<typeof createBackend>, name: string) => {
  const employee = backend.row('employee', { name })
  return backend.rows('incentives').filter(({ employee_id }) => employee_id === employee.id)
}

it('adds an employee once, even if the response is lost or a previous record is activated', async () => {
  const client = await openClient('/incentive')
  await client.see('Imran Sheikh')
  // Imran's present record has to be inactive first, otherwise adding him would be refused, as it
  // is for Meera below.
  await client.click('Inactivate Imran Sheikh')
  await client.click('Inactivate')
  await client.see('inActivated successfully')

  await client.click('Add payroll')
  await client.choose('Employee', 'Meera Iyer')
  await client.fill('Annual CTC', '1000')
  await client.fill('Annual Salary Incentive', '0')
  expect(await client.valueOf('Monthly CTC')).toBe('83.33')
  await client.click('Add')
  await client.see('Employee Already Exist')
  await client.click('OK')

  // The amounts are not filled in again: the form keeps them after the refusal, and the record at
  // the end has the 1000 typed for Meera.
  await client.choose('Employee', 'Imran Sheikh')
  expect(await client.valueOf('Designation')).toBe('Technician')
  // The page must still reach the list. payrollAdder can look for an active record of the employee
  // that applies on the start date, and so recognise that the first attempt was stored.
  client.loseResponse('POST', 'tapi/incentives')
  await client.click('Add')
  await client.at('/incentive')
  await client.click('Inactive')
  await client.click('Activate Imran Sheikh')
  await client.click('Activate')
  await client.see('Payroll already exist')
  // The earlier record must stay inactive, so one active record is left, with the new amounts.
  const active = payrollOf(client.backend, 'Imran').filter((payroll) => payroll.active)
  expect(active).toMatchObject([{ annual_ctc: '1000', monthly_ctc: '83.33', annual_salary_incentive: '0' }])
})

it('adds no second payroll record if the check for existing ones answers 404', async () => {
  const backend = createBackend()
  const { id } = backend.row('employee', { name: 'Imran' })
  const client = await openClient('/incentive/add', { backend })
  await client.choose('Employee', 'Imran Sheikh')
  await client.fill('Annual CTC', '1000')
  await client.fill('Annual Salary Incentive', '0')
  // A 404 here does not mean that the employee is unpaid. isPaidThen then goes on to the list of
  // active payrolls, where Imran still has a record.
  client.fail('GET', `tapi/validate_payroll/${id}/1`, 404)
  await client.click('Add')
  await client.see('Employee Already Exist')
  expect(client.sent('POST', 'tapi/incentives')).toEqual([])
})

it('lets a payroll record follow an ended one, whose end date can be corrected until then', async () => {
  const backend = createBackend()
  const [payroll] = payrollOf(backend, 'Imran')
  const client = await openClient(`/incentive/edit/${payroll!.id}`, { backend })
  const end = async (day: string) => {
    await client.fill('Effective To', day)
    await client.click('Update')
    await client.at('/incentive')
  }
  // The end date is set and then moved forward, which is possible as long as no other record
  // follows.
  await end('31-03-2045')
  await client.click('Edit Imran Sheikh')
  await end('31-03-2035')

  await client.click('Add payroll')
  await client.choose('Employee', 'Imran Sheikh')
  await client.fill('Annual CTC', '1000')
  await client.fill('Annual Salary Incentive', '0')
  await client.click('Add')
  await client.see('Employee Already Exist')
  await client.click('OK')
  await client.choose('Employee', 'Imran Sheikh')
  // This is the day after the end. stillApplies finds "2035-03-31" earlier than "2035-04-01", so
  // the two records do not overlap.
  await client.fill('Effective From', '01-04-2035')
  // The failed attempt must store nothing, and the second click must add just one record.
  client.fail('POST', 'tapi/incentives')
  await client.click('Add')
  await client.see('Not saved')
  await client.click('Add')
  await client.at('/incentive')
  expect(payrollOf(backend, 'Imran').map(({ annual_ctc, to_date }) => [annual_ctc, to_date ?? null])).toEqual(
    [
      [payroll!.annual_ctc, '2035-03-31'],
      ['1000', null],
    ],
  )
  const [former] = payrollOf(backend, 'Imran')
  // An ended record stays active, so its end date and not this flag makes room for the next one.
  // Once another follows, the row can be viewed but no longer edited.
  expect(former).toMatchObject({ active: true })
  await client.see('31-03-2035')
  expect(client.offers('View Imran Sheikh')).toBe(true)
  expect((await client.beside('31-03-2035')).offers('Edit Imran Sheikh')).toBe(false)

  // Opening the address directly gets round the missing button, so saving has to check as well.
  // The end date is itself a paid day, so ending on the day the next record begins is already an
  // overlap.
  await client.goTo(`/incentive/edit/${payroll!.id}`)
  await client.fill('Effective To', '01-04-2035')
  await client.click('Update')
  await client.see('The employee already has another payroll at that time.')
  expect(payrollOf(backend, 'Imran')[0]).toMatchObject({ to_date: '2035-03-31' })
})

it('says how to keep both salaries if a saved one is to begin later', async () => {
  const backend = createBackend()
  const [payroll] = payrollOf(backend, 'Imran')
  const client = await openClient(`/incentive/edit/${payroll!.id}`, { backend })
  await client.fill('Annual CTC', '900000')
  await client.fill('Effective From', '01-04-2020')
  // An earlier start brings no advice; a later one does, since it would leave days without the
  // salary saved for them.
  expect(client.reads('To keep both salaries')).toBe(false)
  await client.fill('Effective From', '01-04-2045')
  await client.see('To keep both salaries, leave this one as it was, enter "Effective To"')
})

it('stays on the page if the user cancels the form for new payroll in a dialog', async () => {
  const client = await openClient('/home')
  let closed = 0
  // The listener stands in for the dialog that contains the form. Cancel must call it once and
  // leave the path alone.
  await client.show('/other', PayrollAdd, { onCloseincentive: () => closed++ })
  await client.click('Cancel')
  expect([closed, client.path]).toEqual([1, '/other'])
})

it('saves only what was edited, and nothing if the record could not be loaded', async () => {
  const backend = createBackend()
  const [payroll] = payrollOf(backend, 'Imran')
  const address = `tapi/incentives/${payroll!.id}`
  const client = await openClient(`/incentive/edit/${payroll!.id}`, { backend })
  await client.fill('Annual Salary Incentive', '1200')
  // The first save fails and the second succeeds, so the edit must survive the error. The annual
  // and monthly CTC must come out unchanged, while the monthly incentive follows the new amount:
  // 1200 / 12 = 100.00.
  client.fail('PUT', address)
  await client.click('Update')
  await client.see('Not saved')
  await client.click('Update')
  await client.at('/incentive')
  const { annual_ctc, monthly_ctc } = payroll!
  expect(payrollOf(backend, 'Imran')).toMatchObject([
    {
      annual_ctc,
      monthly_ctc,
      to_date: null,
      annual_salary_incentive: '1200',
      monthly_salary_incentive: '100.00',
    },
  ])

  // Without the loaded record there is nothing to compare the edits with, so the form must not
  // offer to save.
  client.fail('GET', address)
  await client.goTo(`/incentive/edit/${payroll!.id}`)
  await client.see('Try again')
  expect(client.offers('Update')).toBe(false)
})

it('accepts an uploaded sheet with 500 employees', async () => {
  const backend = createBackend()
  // The new employees share the entity and designation of an existing one, so that the page finds
  // them among its own employees.
  const { entity_id, designation_id } = backend.rows('employee')[0]!
  const rows = Array.from({ length: 500 }, (_, index) => {
    const [name, email] = [`Worker ${index}`, `worker${index}@acme.co`]
    backend.insert('employee', { name, email, entity_id, designation_id })
    return { Employee: name, Email: email, Annual_CTC: 300000 + index, day: new Date(2026, 3, 1) }
  })
  // The columns follow PAYROLL_HEADINGS, so the workbook has the headings that the upload expects.
  // The incentive is the same for all rows and comes from a function.
  const columns = PAYROLL_HEADINGS.map((text) => {
    if (text.endsWith('Date')) return { text, value: 'day' }
    return { text, value: text === 'Annual Salary Incentive' ? () => 1200 : text }
  })
  const client = await openClient('/incentive', { backend })
  await client.click('Upload')
  // storePayrolls can count the upload as done only if all 500 employees are found on the payroll
  // afterwards.
  client.loseResponse('POST', 'tapi/add_payroll_multiple_insert')
  await client.attach('Excel workbook', new File([await makeSheet(columns, rows)], 'payroll.xlsx'))
  await client.see('Payroll uploaded (500)')
  // The last row shows that the list was not cut short: 300499 / 12 = 25041.583, which is stored
  // as 25041.58.
  expect(payrollOf(backend, 'Worker 499')).toMatchObject([
    {
      annual_ctc: 300499,
      monthly_ctc: '25041.58',
      monthly_salary_incentive: '100.00',
      from_date: '2026-04-01',
    },
  ])
})
