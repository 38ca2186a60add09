import { fixtwo_Values, fixtwo_Values_amt } from '@/kit/values/amounts'
import type { PaperBlock, PaperTable } from '@/kit/paper/blocks'
import { readTimeStamp, shownDate } from '@/kit/values/dates'
import { hundredths, sumOf } from '@/kit/values/money'
import type { Id } from '@/kit/values/ids'
import { sumTable } from '../../print/sums'
import { billAmounts, halvesOf, taxKindOf, type BillLine, type TaxKind } from '../bill'

interface Address {
  plotno: string | null
  streetsector: string | null
  landmark: string | null
  city_name: string | null
  pincode: string | null
}

/** What is printed on a bill, but is not in its print data. */
export interface BillExtras {
  billing_no?: string | null
  contract_no?: string
  period?: string
  creditDays?: number
  /** The name of the entity to which the contract belongs. */
  issuer?: string
  /** The name under which the customer gets bills. */
  billingname?: string | null
  /** The first line of the customer's postal address. */
  addressto?: string | null
}

export interface PrintedBill extends Address, BillExtras {
  bill_date: string
  tax_flag: number
  basic_value: number
  tax_value: number
  tax_sgst: number
  tax_cgst: number
  customername: string
  customer_code: string | null
  gstno: string | null
  /** The id or the name of the HSN code. */
  hsn?: Id | null
  vendor_no?: string | number | null
  narration?: string | null
  /** The building chosen for the print. */
  building?: (Address & { buildingname: string }) | null
}

/** Rounds the total up to a whole amount, and returns it with the difference. */
export function printTotals(basic: unknown, tax: unknown) {
  const sum = sumOf([basic, tax])
  const total = Math.ceil(hundredths(sum) / 100)
  return { total, difference: fixtwo_Values(sumOf([total, -sum])) }
}

/** Returns the taxes of a bill with their names. */
export function printTaxes({ tax_flag, tax_value, tax_sgst }: PrintedBill): [name: string, amount: number][] {
  if (taxKindOf(tax_flag) === 1) return [['IGST', tax_value]]
  const [state, central] = halvesOf(tax_value, tax_sgst)
  return [
    ['SGST', state],
    ['CGST', central],
  ]
}

const addressOf = ({ plotno, streetsector, landmark, city_name, pincode }: Address) =>
  [
    [plotno, streetsector, landmark],
    [city_name, pincode],
  ]
    .map((line) => line.filter(Boolean).join(', '))
    .filter(Boolean)
    .join('\n')

/** The date is included because a lift can be left out on one day and billed on another. */
const liftAndDay = ({ lift_code, payment_date }: BillLine) => `${lift_code} (${shownDate(payment_date)})`

/** Shows the same kind of tax as the bill, so that the lines add up to its total. */
const liftTable = (lines: readonly BillLine[], kind: TaxKind): PaperTable => ({
  framed: true,
  columns: [
    { text: 'S.No', grow: 0.5 },
    { text: 'Building', grow: 1.6 },
    { text: 'Lift Code' },
    { text: 'Payment Date' },
    { text: 'Basic Amount', align: 'end', grow: 1.2 },
    { text: 'GST', align: 'end' },
    { text: 'Total Amount', align: 'end', grow: 1.2 },
  ],
  rows: lines.map((line, place) => [
    String(place + 1),
    line.buildingname ?? '',
    line.lift_code ?? '',
    shownDate(line.payment_date),
    ...Object.values(billAmounts([line], kind)).map(fixtwo_Values_amt),
  ]),
})

export interface BillDocument {
  bill: PrintedBill
  lifts: readonly BillLine[]
  /** Lines for the same dates that are not in this bill. */
  leftOut: readonly BillLine[]
  entity: string
  salutation: string
  hsnCode: string
  /** Whether the bill is addressed to the chosen building, and not to the customer's office. */
  toBuilding: boolean
}

/** Returns the text for the QR code of a bill. */
export const codeText = ({ billing_no, bill_date, ...bill }: PrintedBill) =>
  [billing_no, printedDay(bill_date), fixtwo_Values_amt(printTotals(bill.basic_value, bill.tax_value).total)]
    .filter(Boolean)
    .join('\n')
const PRINTED_DAY = 'DD-MMM-YY'
const printedDay = (day: string) => readTimeStamp(day)?.format(PRINTED_DAY) ?? ''
const dueDay = ({ bill_date, creditDays }: PrintedBill) =>
  (creditDays && readTimeStamp(bill_date)?.add(creditDays, 'day').format(PRINTED_DAY)) || ''

/** Returns a bill as the customer gets it, with its total in words and the picture of its QR code. */
export function billBlocks(document: BillDocument, words: string, picture: string): PaperBlock[] {
  const { bill, lifts, leftOut, entity, salutation, hsnCode, toBuilding } = document
  const { total, difference } = printTotals(bill.basic_value, bill.tax_value)
  const facts: [string, string][] = [
    ['Bill No', bill.billing_no ?? ''],
    ['Bill Date', printedDay(bill.bill_date)],
    ['Due Date', dueDay(bill)],
    ['Contract No', bill.contract_no ?? ''],
    ['Period', bill.period ?? ''],
    ['Customer Code', bill.customer_code ?? ''],
    ['GST No', bill.gstno ?? ''],
    ['HSN Code', hsnCode],
    ['Vendor No', String(bill.vendor_no ?? '')],
    ['Narration', bill.narration ?? ''],
  ]
  const building = toBuilding ? bill.building : null
  const name = bill.billingname?.trim() || bill.customername
  const addressee = building ? building.buildingname : bill.addressto?.trim() !== name && bill.addressto
  return [
    { heading: entity },
    {
      framed: true,
      halves: [
        [
          { text: [salutation, name].filter(Boolean).join(' '), strong: true },
          { text: [addressee, addressOf(building ?? bill)].filter(Boolean).join('\n') },
          { facts: facts.filter(([, text]) => text) },
        ],
        [{ picture, width: 90, align: 'center' }],
      ],
    },
    liftTable(lifts, taxKindOf(bill.tax_flag) ?? 0),
    ...(leftOut.length ? [{ text: `Not in this bill: ${leftOut.map(liftAndDay).join(', ')}` }] : []),
    sumTable(
      [
        ['Basic Amount', fixtwo_Values_amt(bill.basic_value)],
        ...printTaxes(bill).map(([name, amount]): [string, string] => [name, fixtwo_Values_amt(amount)]),
        ['Round Off', difference],
        ['Total', fixtwo_Values_amt(total)],
      ],
      words,
    ),
  ]
}
