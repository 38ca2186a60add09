import { fixtwo_Values_amt } from '@/kit/values/amounts'
import type { Column } from '@/kit/lists/record-rows'
import { readTimeStamp, shownDate } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { sumOf } from '@/kit/values/money'
import { isOn } from '@/kit/values/switches'

type Amount = string | number | null

/** What one lift pays on one day, with the tax undivided and in two halves. */
export interface BillLine {
  customername: string | null
  buildingname: string | null
  lift_code: string | null
  payment_date: string
  basic_value: Amount
  tax_sgst: Amount
  tax_cgst: Amount
  /** Includes both halves of the tax. */
  total_val_csgst: Amount
  tax_amount: Amount
  /** Includes the undivided tax. */
  total_value: Amount
}

/** 0 for state and central tax (SGST and CGST), 1 for integrated tax (IGST). */
export type TaxKind = 0 | 1

/** Returns the kind of tax, or null if the server did not send it. */
export const taxKindOf = (flag: unknown): TaxKind | null => (isBlank(flag) ? null : isOn(flag) ? 1 : 0)

interface TaxFields {
  name: string
  /** The fields with the amounts, by column heading. */
  taxes: Partial<Record<string, keyof BillLine>>
  total: keyof BillLine
}

export const TAX_KINDS: Record<TaxKind, TaxFields> = {
  0: { name: 'SGST and CGST', taxes: { SGST: 'tax_sgst', CGST: 'tax_cgst' }, total: 'total_val_csgst' },
  1: { name: 'IGST', taxes: { IGST: 'tax_amount' }, total: 'total_value' },
}

const amountsOf = (kind: TaxKind): [heading: string, field: keyof BillLine][] => [
  ['Base Value', 'basic_value'],
  ...(Object.entries(TAX_KINDS[kind].taxes) as [string, keyof BillLine][]),
  ['Total Value', TAX_KINDS[kind].total],
]

const columnSum = (lines: readonly BillLine[], ...fields: (keyof BillLine)[]) =>
  sumOf(fields.flatMap((field) => lines.map((line) => line[field])))

/** Adds up the amounts of the given lines for a bill. */
export function billAmounts(lines: readonly BillLine[], kind: TaxKind) {
  const { taxes, total } = TAX_KINDS[kind]
  return {
    base_value: columnSum(lines, 'basic_value'),
    tax_value: columnSum(lines, ...(Object.values(taxes) as (keyof BillLine)[])),
    total: columnSum(lines, total),
  }
}

/** A line with its number in the table. */
export type ShownLine = BillLine & { sno: number | string }

/** Returns the columns for the lines of a bill. The amounts depend on the kind of tax. */
export const lineColumns = (kind: TaxKind): Column<ShownLine>[] => [
  { text: 'S.No', value: 'sno' },
  { text: 'Customer', value: 'customername' },
  { text: 'Building', value: 'buildingname' },
  { text: 'Lift Code', value: 'lift_code', lead: true },
  { text: 'Payment Date', value: 'payment_date' },
  ...amountsOf(kind).map(([text, value]): Column<ShownLine> => ({
    text,
    value,
    align: 'end',
    format: fixtwo_Values_amt,
  })),
]

/** Returns both halves of a tax. If they were rounded separately, they would not always add up to it. */
export function halvesOf(tax: unknown, state: unknown): [state: number, central: number] {
  const first = sumOf([state])
  return [first, sumOf([tax, -first])]
}

/** Returns the total row for the lifts included in a bill. */
export function lineTotals(billed: readonly BillLine[], kind: TaxKind): Partial<ShownLine> {
  const sums = Object.fromEntries(amountsOf(kind).map(([, field]) => [field, columnSum(billed, field)]))
  const [tax_sgst, tax_cgst] = halvesOf(billAmounts(billed, kind).tax_value, sums.tax_sgst)
  return { sno: 'Total:', ...sums, ...(kind === 0 && { tax_sgst, tax_cgst }) }
}

/** The period that a payment covers. */
export interface PaidPeriod {
  start_period: string | null
  end_period: string | null
}

/** Returns the first and the last day that the payments cover. */
export function billPeriod(payments: readonly PaidPeriod[]) {
  const inOrder = (days: (string | null)[]) =>
    days
      .filter((day) => readTimeStamp(day))
      .sort((one, other) => readTimeStamp(one)!.diff(readTimeStamp(other)))
  return {
    period_from: inOrder(payments.map((payment) => payment.start_period))[0] ?? null,
    period_to: inOrder(payments.map((payment) => payment.end_period)).at(-1) ?? null,
  }
}

/** Returns the period of a bill as text, or an empty string if it is unknown. */
export const periodText = ({ period_from, period_to }: ReturnType<typeof billPeriod>) =>
  [period_from, period_to].map(shownDate).filter(Boolean).join(' to ')

/** What the user enters in a bill. */
export interface BillEntries {
  /** Null if the server did not send it and the user has not chosen it yet. */
  tax_flag: TaxKind | null
  hsn: Id | null
  narration: string | null
  vendor_no: string | number | null
}

/** Returns the number at the beginning of a string, or null if there is none. */
export const vendorNumber = (typed: string | number | null) => {
  const [digits] = /^\s*\d+/.exec(String(typed ?? '')) ?? []
  return digits === undefined ? null : Number(digits)
}

/** A date of a contract that can be billed. */
export interface Due {
  contract_id: number
  ccp_id: number
  contract_no: string
  schedule_bill_date: string
}

/** Whether a date can be added to the selection: a bill covers only one contract. */
export const canTick = (ticked: readonly Due[], { contract_no }: Due) =>
  ticked.length === 0 || ticked.some((due) => due.contract_no === contract_no)

/** The dates for which a bill is raised. */
export interface BilledDays {
  contract_idP: number
  contract_noP: string
  consolidate_idP: number[]
  schedule_bill_dateP: string[]
}

export const billedDays = (dues: readonly Due[]): BilledDays => ({
  contract_idP: dues[0]!.contract_id,
  contract_noP: [...new Set(dues.map(({ contract_no }) => contract_no))].join(','),
  consolidate_idP: dues.map(({ ccp_id }) => ccp_id),
  schedule_bill_dateP: dues.map(({ schedule_bill_date }) => schedule_bill_date),
})
