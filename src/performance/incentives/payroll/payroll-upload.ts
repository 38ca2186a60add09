/*
 * Turns the first sheet of an uploaded workbook into payroll records to create, or into a refusal
 * that names what to correct. Rows are matched to employees by name and email address together,
 * then pass checks that each refuse the whole sheet. After these, a bad amount or a repeated
 * employee costs just that row. The order matters: a record can be built because the earlier
 * checks leave no row without an employee or a date.
 */
import type { SheetPlan, SheetRefusal } from '@/kit/dialogs/SheetUpload.vue'
import type { Id } from '@/kit/values/ids'
import { NameMap, sameName } from '@/kit/values/named'
import { numberFault, plainNumber } from '@/kit/values/numbers'
import { columnName, type FirstSheet, type SheetRow, type SheetValue } from '@/kit/values/sheets'
import { comparable } from '@/kit/values/same-text'
import { fullName } from '@/frame/people/user-name'
import { dayOf, textOf } from '@/kit/values/read-cells'
import { rowFaults } from '../../row-faults'
import { monthlyShare, paidPeople, type NewPayroll, type Payroll, type PayrollEmployee } from './payroll'

/**
 * columnName turns these into cell keys such as annualctc, which the code below also spells out,
 * so a renamed heading needs the same change there. The position counts too: AMOUNTS takes the
 * third and fourth.
 */
export const PAYROLL_HEADINGS = [
  'Employee',
  'Email',
  'Annual_CTC',
  'Annual Salary Incentive',
  'Effective From Date',
]

interface Line extends SheetRow {
  /** The employee, if both the name and the email address match. */
  person?: PayrollEmployee
}

/**
 * Returns the payroll records in an uploaded sheet, or the first error. Each check covers all rows before the
 * next one begins.
 */
export function planPayrollUpload(
  { names, rows }: FirstSheet,
  payrolls: readonly Payroll[],
  employees: readonly PayrollEmployee[],
  entity: string,
  isOwn: (employee_id: Id) => boolean = () => false,
): SheetPlan<NewPayroll> {
  const keys = PAYROLL_HEADINGS.map(columnName)
  const missing = keys.filter((key) => !names.includes(key))
  if (missing.length) return incomplete([`Missing Columns: ${missing.join(',')}`])

  // Repeated rows are set aside before the checks, so a mistake in one of them cannot refuse the
  // sheet.
  const { lines, repeated } = distinctLines(rows, employees)
  const own = lines.filter(({ person }) => person && isOwn(person.id))
  if (own.length)
    return { refusal: 'You cannot set your own pay', details: own.map(({ number }) => `Row ${number}`) }
  // This comes before the search for empty cells, so a row that matches no employee is refused for
  // that, even if its amount is empty too.
  const refused = employeeRefusal(lines, payrolls, employees)
  if (refused) return refused

  const gaps = keys.flatMap((key) => {
    const empty = lines.filter(({ cells }) => !textOf(cells[key])).map(({ number }) => number)
    return empty.length ? `Please fill:${key} (row ${shortList(empty)})` : []
  })
  if (gaps.length) return incomplete(gaps)

  const undated = lines.filter(({ cells }) => !beginOf(cells))
  if (undated.length)
    return rowFaults(
      undated.map(
        ({ number, cells }) =>
          `Row ${number}, Effective From Date: ${textOf(cells.effectivefromdate)} is not a date`,
      ),
    )

  const faults = lines.flatMap((line) => faultOf(line) ?? [])
  const details = [...faults, ...repeated]
  const refusal = faults.length ? 'nil' : 'Some rows were left out'
  const leftOut = details.length ? { refusal, details } : undefined
  const records = lines.filter((line) => !faultOf(line)).map((line) => recordOf(line, entity))
  // If no record remains, the rows left out become the refusal itself. A sheet with headings but
  // no rows gives an empty list of records.
  return leftOut && !records.length ? leftOut : { records, leftOut }
}

/** Lists at most ten row numbers, to keep the message short. */
const shortList = (numbers: readonly number[]) =>
  numbers.slice(0, 10).join(', ') + (numbers.length > 10 ? ', …' : '')

const incomplete = (details: string[]): SheetRefusal => ({
  refusal: 'Please fill the Mandatory Fields',
  details,
})

/** Returns the first row of each employee, and messages about further rows. */
function distinctLines(rows: readonly SheetRow[], employees: readonly PayrollEmployee[]) {
  const pair = (name: unknown, email: unknown) => `${comparable(name)}\n${comparable(email)}`
  const people = new NameMap(
    employees.flatMap((person) => [
      [pair(fullName(person), person.email), person],
      [pair(person.name, person.email), person],
    ]),
  )
  const lines = new Map<Id, Line>()
  const repeated: string[] = []
  // The first row wins even if its amounts turn out to be faulty. An unmatched row is keyed by its
  // name and address, so the same unknown person twice is a repeat as well.
  for (const row of rows) {
    const named = pair(row.cells.employee, row.cells.email)
    const person = people.get(named)
    const key = person?.id ?? named
    if (lines.has(key))
      repeated.push(`Row ${row.number}: ${textOf(row.cells.employee)} is already in an earlier row`)
    else lines.set(key, { ...row, person })
  }
  return { lines: [...lines.values()], repeated }
}

/** Returns an error if someone is already on the payroll or is not an employee. */
function employeeRefusal(
  lines: readonly Line[],
  payrolls: readonly Payroll[],
  employees: readonly PayrollEmployee[],
): SheetRefusal | undefined {
  // The dates are not checked yet at this point. Without a readable one, any payroll record of the
  // person counts, even an ended one.
  const hasId = paidPeople(payrolls, ({ employee_id }) => comparable(employee_id))
  const hasName = paidPeople(payrolls, ({ employee }) => comparable(employee))
  const hasEmail = paidPeople(payrolls, ({ email }) => comparable(email))
  const isKnown = (name: SheetValue | undefined) =>
    employees.some((person) => sameName(person.name, name) || sameName(fullName(person), name))

  /** Compares ids if the employee is known, because someone else may have the same name. */
  const isPaid = ({ person, cells }: Line) =>
    person
      ? hasId(comparable(person.id), beginOf(cells))
      : hasName(comparable(cells.employee), beginOf(cells))

  const paid =
    'Payroll already exist. Nothing was saved this time. Remove these rows, then choose the workbook again.'
  // The first check that finds rows decides. The address is compared even for a matched employee,
  // and the last check catches a known name with the wrong address. Once all four pass, every line
  // has a person, which recordOf relies on.
  const checks: [refusal: string, column: 'employee' | 'email', isRefused: (line: Line) => boolean][] = [
    [paid, 'employee', isPaid],
    [paid, 'email', ({ cells }) => hasEmail(comparable(cells.email), beginOf(cells))],
    ['Emplyoee is not available', 'employee', ({ person, cells }) => !person && !isKnown(cells.employee)],
    ['Email is not available', 'email', ({ person }) => !person],
  ]
  for (const [refusal, column, isRefused] of checks) {
    const refused = lines.filter(isRefused)
    const details = refused.map(({ number, cells }) => `Row ${number}: ${textOf(cells[column]) || 'empty'}`)
    if (refused.length) return { refusal, details }
  }
  return undefined
}

const beginOf = (cells: Line['cells']) => dayOf(cells.effectivefromdate)

/** Returns an amount without the commas that text may contain, such as "12,00,000". */
const amountOf = (cell: SheetValue | undefined) =>
  typeof cell === 'number' ? cell : plainNumber(textOf(cell))

/** Returns why a row cannot be added to the payroll, if there is a reason. */
function faultOf({ number, cells }: Line): string | undefined {
  for (const [column, key] of AMOUNTS) {
    const fault = numberFault(amountOf(cells[key]))
    if (fault) return `Row ${number}, ${column} "${textOf(cells[key])}": ${fault}`
  }
  // The rounded monthly share counts, not the annual amount: 0.05 a year is 5 / 1200 = 0.004,
  // which becomes 0.00 and is refused. An incentive alone does not make up for it.
  return Number(monthlyShare(amountOf(cells.annualctc))) > 0
    ? undefined
    : `Row ${number} has no amount to pay`
}
const AMOUNTS = PAYROLL_HEADINGS.slice(2, 4).map((heading) => [heading, columnName(heading)] as const)

/**
 * The email address comes from the employee, not from the cell, so it stays as stored. A numeric
 * cell stays a number, while the text "12,00,000" becomes the text "1200000".
 */
function recordOf({ cells, person }: Line, entity: string): NewPayroll {
  const annual_ctc = amountOf(cells.annualctc)
  const annual_salary_incentive = amountOf(cells.annualsalaryincentive)
  return {
    employee_id: person!.id,
    designation_id: person!.designation,
    email: person!.email,
    annual_ctc,
    monthly_ctc: monthlyShare(annual_ctc),
    annual_salary_incentive,
    monthly_salary_incentive: monthlyShare(annual_salary_incentive),
    from_date: beginOf(cells),
    entity,
  }
}
