import { numberOf } from '../../schedules/figures'
import type { LiftEntry } from '../../schedules/lift-entry'
import type { AgreementCustomer } from '../../schedules/stored'
import type { Schedule } from '../../schedules/workbench/use-schedule'
import type { Agreement } from './contract-sets'

const isPriced = ({ amc_dataset }: LiftEntry) =>
  amc_dataset.some(({ basic_value }) => numberOf(basic_value) > 0)

/** Why a contract cannot be submitted as it is paid now; empty when it can. */
export function paymentFault(
  { clitype }: Pick<AgreementCustomer, 'clitype'>,
  { cust_agreement_name, work_order_no }: Agreement,
  { lifts, payment }: Pick<Schedule, 'lifts' | 'payment'>,
): string {
  const isGovernment = clitype?.toLowerCase() === 'government'
  if (isGovernment && !(cust_agreement_name?.trim() && work_order_no?.trim()))
    return 'Please fill customer agreement name and work order number'
  // Nobody would ever send a bill.
  if (!lifts.some((lift) => isPriced(lift) && !lift.payment_table_dataset.length)) return ''
  return payment.payment_frequency && payment.tax_mstr_id
    ? 'Some lifts have less than a month to pay for. Choose "Full in advance"'
    : 'Choose the payment frequency and the tax'
}
