import type { PaperBlock, PaperTable } from '@/kit/paper/blocks'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { shownDate } from '@/kit/values/dates'
import { referencesIn, type StoredAgreement } from '../schedules/stored'

/** The agreed terms and payments of a record, in the version that is printed. */
export type AgreedRecord = Partial<
  Pick<StoredAgreement<unknown>, 'terms' | 'payment_schedule' | 'consolidate_payment'>
>

const paymentTable = (payments: NonNullable<AgreedRecord['consolidate_payment']>): PaperTable => ({
  framed: true,
  columns: [
    { text: 'Payment Date' },
    { text: 'Basic Value', align: 'end' },
    { text: 'Tax', align: 'end' },
    { text: 'Total', align: 'end' },
  ],
  rows: payments.map(({ payment_date, basic_value, tax_amount, total_amount }) => [
    shownDate(payment_date),
    ...[basic_value, tax_amount, total_amount].map(fixtwo_Values_amt),
  ]),
})

/**
 * Returns the payment terms of a quotation or contract: the customer's references, the frequency, the credit
 * days and the payments.
 */
export function paymentBlocks({
  payment_schedule,
  consolidate_payment: payments,
}: AgreedRecord): PaperBlock[] {
  const { payment_frequency, credit_days } = payment_schedule ?? {}
  const facts = referencesIn(payment_schedule)
  if (payment_frequency) facts.push(['Payment Frequency', payment_frequency])
  if (Number(credit_days)) facts.push(['Credit Days', String(credit_days)])
  return [...(facts.length ? [{ facts }] : []), ...(payments?.length ? [paymentTable(payments)] : [])]
}
