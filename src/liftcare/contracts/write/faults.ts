import { numberOf } from '../../schedules/figures'
import type { LiftEntry } from '../../schedules/lift-entry'
import type { AgreementCustomer } from '../../schedules/stored'
import type { Schedule } from '../../schedules/workbench/use-schedule'
import type { Agreement } from './contract-sets'

const isPriced = ({ amc_dataset }: LiftEntry) =>
  amc_dataset.some(({ basic_value }) => numberOf(basic_value) > 0)

/** Returns why a contract cannot be submitted with its current agreement and payments, or an empty string. */
export function paymentFault(
  { clitype }: Pick<AgreementCustomer, 'clitype'>,
  { cust_agreement_name, work_order_no }: Agreement,
  { lifts, payment }: Pick<Schedule, 'lifts' | 'payment'>,
): string {
  const isGovernment = clitype?.toLowerCase() === 'government'
  if (isGovernment && !(cust_agreement_name?.trim() && work_order_no?.trim()))
    return 'Please fill customer agreement name and work order number'
  // A lift that has a price but no instalments would never be billed.
  if (!lifts.some((lift) => isPriced(lift) && !lift.payment_table_dataset.length)) return ''
  return payment.payment_frequency && payment.tax_mstr_id
    ? 'Some lifts have less than a month to pay for. Choose "Full in advance"'
    : 'Choose the payment frequency and the tax'
}
