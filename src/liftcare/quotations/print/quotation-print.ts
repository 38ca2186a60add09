import type { OfEntity } from '@/approvals/own-entity'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import type { PaperBlock, PaperTable } from '@/kit/paper/blocks'
import { dayjs, shownDate } from '@/kit/values/dates'
import { paymentBlocks, type AgreedRecord } from '../../print/payment-blocks'
import { sumOfPrinted } from '../../print/sums'
import { numberOf } from '../../schedules/figures'
import type { StoredAgreement } from '../../schedules/stored'
import { withTerms } from '../../schedules/terms'
import { numberToWord } from './number-to-word'

/** One lift in one of its periods. Every row also contains the data for the top of the letter. */
export interface PrintRow {
  lift_code: string
  block_wing: string | null
  reference_value: string | null
  policy_name: string | null
  start_date: string
  end_date: string
  basic_amount: number
  tax_amount: number
  total_amount: number
  quotation_no: string
  inserted_at: string
  location: string | null
  lift_category: string | null
  cust_name: string
  customer_code: string
  customer_plotno: string | null
  customer_streetsector: string | null
  customer_landmark: string | null
  customer_city_name: string | null
  customer_pincode: string | null
  plotno: string | null
  building_streetsector: string | null
  landmark: string | null
  city_name: string | null
  b_email: string | null
  b_phone: string | null
}

const BUILDING = ['plotno', 'building_streetsector', 'landmark', 'city_name'] as const

type QuotedRecord = AgreedRecord & Partial<Pick<StoredAgreement<OfEntity>, 'data' | 'lift_dataset'>>

export interface PrintedQuotation {
  rows: PrintRow[]
  /** The row that provides the data for the top of the letter. */
  head: PrintRow | undefined
  salutation: string
  /** Whether the letter is for one building, whose address and contact are in `head`. */
  isToBuilding: boolean
  contact: string
  period_start: string | undefined
  period_end: string | undefined
  /** The number of complete years in the period. */
  years: number
  lift_codes: string[]
  record: QuotedRecord
}

const lines = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join('\n')
const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(', ')

/** Returns the different texts of the rows, one per line. */
const distinct = (rows: readonly PrintRow[], textOf: (row: PrintRow) => string | null) =>
  lines(...new Set(rows.map(textOf)))

/** The last day is included, so April to March is one year. */
const wholeYears = (start: string | undefined, end: string | undefined) =>
  start && end ? dayjs(end).add(1, 'day').diff(start, 'year') : 0

/** Returns the quotation as it is shown first. Its period covers all lifts. */
export function openedPrint(
  rows: PrintRow[],
  salutation: string,
  record: QuotedRecord,
  isToBuilding = false,
): PrintedQuotation {
  const [head] = rows
  const period_start = rows.map((row) => row.start_date).sort()[0]
  const period_end = rows
    .map((row) => row.end_date)
    .sort()
    .at(-1)
  return {
    rows,
    head,
    salutation,
    period_start,
    period_end,
    record,
    isToBuilding,
    contact: distinct(isToBuilding ? rows.slice(0, 1) : rows, (row) => joined(row.b_phone, row.b_email)),
    years: wholeYears(period_start, period_end),
    lift_codes: [...new Set(rows.map(({ lift_code }) => lift_code))],
  }
}

/** Returns another version of the quotation. The address of a chosen building is kept. */
export function printOfVersion(
  rows: PrintRow[],
  record: QuotedRecord,
  before: PrintedQuotation,
): PrintedQuotation {
  const [first] = rows
  const address =
    before.isToBuilding && before.head ? BUILDING.map((field) => [field, before.head![field]]) : []
  return {
    ...before,
    rows,
    record,
    head: first && { ...first, ...Object.fromEntries(address) },
    period_start: first?.start_date,
    period_end: first?.end_date,
    years: wholeYears(first?.start_date, first?.end_date),
  }
}

const AMOUNTS = ['basic_amount', 'tax_amount', 'total_amount'] as const

const priceTable = (rows: readonly PrintRow[]): PaperTable => ({
  framed: true,
  columns: [
    { text: 'Lift Code' },
    { text: 'Block/ Wing', grow: 0.8 },
    { text: 'Ref No/Lo No.', grow: 0.9 },
    { text: 'Type of Policy', grow: 1.6 },
    { text: 'From', group: 'Period', grow: 1.25 },
    { text: 'To', group: 'Period', grow: 1.25 },
    { text: 'Basic Price', align: 'end', grow: 1.2 },
    { text: 'GST', align: 'end', grow: 1.1 },
    { text: 'Total Amount', align: 'end', grow: 1.2 },
  ],
  rows: [
    ...rows.map((row) => [
      row.lift_code,
      row.block_wing ?? '',
      row.reference_value ?? '',
      row.policy_name ?? '',
      shownDate(row.start_date),
      shownDate(row.end_date),
      ...AMOUNTS.map((amount) => fixtwo_Values_amt(row[amount])),
    ]),
    [
      { text: 'Total', columns: 6, strong: true },
      ...Array<string>(5).fill(''),
      ...AMOUNTS.map((amount) => ({
        text: fixtwo_Values_amt(sumOfPrinted(rows.map((row) => row[amount]))),
        strong: true,
      })),
    ],
  ],
})

/** Returns the amounts that lifts carry over from the contracts that the quotation merges. */
function broughtIn(lifts: NonNullable<QuotedRecord['lift_dataset']>): PaperBlock[] {
  const facts = lifts.flatMap(({ lift_code, accured, inadvance }) =>
    [['Accrued amount', accured] as const, ['Amount paid in advance', inadvance] as const].flatMap(
      ([label, amount]) =>
        numberOf(amount) ? [[joined(label, lift_code), fixtwo_Values_amt(amount)] as [string, string]] : [],
    ),
  )
  return facts.length ? [{ facts }] : []
}

/** Returns the quotation of an entity as the customer gets it. */
export function quotationBlocks(printed: PrintedQuotation, entity: string): PaperBlock[] {
  const { head, rows, years, record } = printed
  if (!head) return [{ text: 'This quotation has no periods yet.' }]
  const word = numberToWord(years)
  const length = word === '~' ? String(years) : `${years} (${word})`
  const address = [head.customer_plotno, head.customer_streetsector, head.customer_landmark]
  const facts: [string, string][] = [
    [
      'Building',
      distinct(printed.isToBuilding ? [head] : rows, (row) => joined(...BUILDING.map((field) => row[field]))),
    ],
    ['Location', distinct(rows, ({ location }) => location)],
    ['Lift Category', distinct(rows, ({ lift_category }) => lift_category)],
    ['Contact', printed.contact],
    ['Period', `${shownDate(printed.period_start)} to ${shownDate(printed.period_end)}`],
    ['Full Years', years ? length : ''],
  ]
  const payment = paymentBlocks(record)
  return [
    { heading: entity },
    { heading: 'Quotation for the maintenance of lifts' },
    {
      halves: [
        [
          { text: [printed.salutation, head.cust_name].filter(Boolean).join(' '), strong: true },
          { text: lines(joined(...address), joined(head.customer_city_name, head.customer_pincode)) },
        ],
        [
          {
            facts: [
              ['Number', head.quotation_no],
              ['Date', shownDate(head.inserted_at)],
              ['Customer', head.customer_code],
            ],
          },
        ],
      ],
      grow: [3, 2],
    },
    { facts: facts.filter(([, text]) => text) },
    priceTable(rows),
    ...broughtIn(record.lift_dataset ?? []),
    ...(payment.length ? [{ heading: 'Payment' }, ...payment] : []),
    ...withTerms(record.terms ?? []).flatMap(({ name, terms_and_conditions }): PaperBlock[] => [
      { heading: name },
      { text: terms_and_conditions.map(({ term }, place) => `${place + 1}. ${term}`).join('\n') },
    ]),
  ]
}

/** Returns the number of the quotation as a file name, without characters that are not allowed there. */
export const fileNameOf = ({ head }: PrintedQuotation) =>
  (head?.quotation_no ?? 'Quotation').replace(/\W+/g, '-')
