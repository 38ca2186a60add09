import { fixtwo, fixtwo_Values_amt } from '@/kit/values/amounts'
import type { Column } from '@/kit/lists/record-rows'
import { shownDate } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import type { ActiveEmployee } from '../../profile/employee-name'

type Typed = string | number | null

/** The salary and the salary incentive of an employee for a certain period. */
export interface PayrollTerms {
  annual_ctc: Typed
  monthly_ctc: Typed
  annual_salary_incentive: Typed
  monthly_salary_incentive: Typed
  from_date: string | null
  to_date: string | null
}

/** A payroll record as listed by the server. */
export interface Payroll extends PayrollTerms {
  id: Id
  employee_id: Id
  /** The names of the employee and of the designation. */
  employee: string | null
  designation: string | null
  email: string | null
}

/** A payroll record to be created. */
export interface NewPayroll extends Omit<PayrollTerms, 'to_date'> {
  employee_id: Id
  designation_id: Id | null
  email: string | null
  entity: string
}

/** An employee with the fields that the payroll needs. */
export interface PayrollEmployee extends ActiveEmployee {
  empno?: string | null
  email: string | null
  designation: Id | null
  designation_name: string | null
}

/** Whether a record has not ended before the day `from`, so that no other one can begin then. */
export const stillApplies = ({ to_date }: Pick<PayrollTerms, 'to_date'>, from: string | null) =>
  !to_date || to_date >= (from ?? '')

/** Returns a function that checks whether someone is still paid on a day. `keyOf` identifies the person. */
export function paidPeople(payrolls: readonly Payroll[], keyOf: (payroll: Payroll) => string) {
  const last = new Map<string, Payroll>()
  for (const payroll of payrolls) {
    const key = keyOf(payroll)
    const known = last.get(key)
    if (key && (!known || (known.to_date && stillApplies(payroll, known.to_date)))) last.set(key, payroll)
  }
  return (key: string, from: string | null) => {
    const payroll = last.get(key)
    return payroll !== undefined && stillApplies(payroll, from)
  }
}

/** Returns a twelfth of an annual amount. */
export const monthlyShare = (annual: unknown): string => fixtwo(hundredths(annual) / 1200)

const amount = (text: string, value: keyof PayrollTerms): Column<Payroll> => ({
  text,
  value,
  align: 'end',
  format: (stored) => fixtwo_Values_amt(stored),
})
const day = (text: string, value: keyof PayrollTerms): Column<Payroll> => ({ text, value, format: shownDate })
const who: Column<Payroll>[] = [
  { text: 'Employee', value: 'employee' },
  { text: 'Designation', value: 'designation' },
]
const cost = [amount('Annual CTC', 'annual_ctc'), amount('Monthly CTC', 'monthly_ctc')]

export const payrollColumns = {
  active: [
    ...who,
    ...cost,
    amount('Annual Salary Incentive', 'annual_salary_incentive'),
    amount('Monthly Salary Incentive', 'monthly_salary_incentive'),
    day('From date', 'from_date'),
    day('To_date', 'to_date'),
  ],
  inactive: [
    ...who,
    ...cost,
    amount('Annual salary incentive', 'annual_salary_incentive'),
    amount('Monthly salary incentive', 'monthly_salary_incentive'),
    day('from_date', 'from_date'),
    day('to_date', 'to_date'),
  ],
}
