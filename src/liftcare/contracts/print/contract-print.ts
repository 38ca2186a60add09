import type { OfEntity } from '@/approvals/own-entity'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import type { PaperBlock, PaperColumn, PaperTable } from '@/kit/paper/blocks'
import { shownDate } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import { sumOf } from '@/kit/values/money'
import { paymentBlocks, type AgreedRecord } from '../../print/payment-blocks'
import { sumOfPrinted, sumTable } from '../../print/sums'
import { addDays, addMonths, wholeMonths } from '../../schedules/days'
import type { AgreementCustomer } from '../../schedules/stored'
import { withTerms } from '../../schedules/terms'
import { getRoman } from './roman'

interface PrintedLift {
  lift_code: string | null
  block_wing: string | null
  reference_value: string | null
}

/** What a lift costs, and when it is maintained. */
export interface PriceRow extends PrintedLift {
  start_date: string | null
  end_date: string | null
  policy_name: string | null
  basic_amount: number | null
  tax_percent: number | string | null
  total_amount: number | null
}

/** What kind of lift it is, and which parts its maintenance includes. */
interface LiftDetail extends PrintedLift {
  liftmake: string | null
  location: string | null
  lifttype: string | null
  lift_category: string | null
  inclusion: string | null
  exclusion: string | null
}

interface Service {
  policy_name: string | null
  visit_type_name: string | null
  frequency_name: string | null
}

type Head = Record<
  'contract_no' | 'streetsector' | 'plotno' | 'landmark' | 'city_name' | 'pincode',
  string | null
> &
  PrintedRecord['data']

export interface ContractAnswer {
  data: PriceRow[]
  lift_details: LiftDetail[]
  contract_details: Head | null
  /** A text, or one or more rows whose fields depend on the server. */
  scopeofwork: string | Partial<Service> | Partial<Service>[] | null
}

/** The payments and terms of a contract. Also names the customer, in case the print data does not. */
type PrintedRecord = AgreedRecord & {
  data?: Partial<Pick<AgreementCustomer, 'customername' | 'cust_code'>> & OfEntity
}

export interface PrintedContract extends ContractAnswer {
  record: PrintedRecord
}

/** Returns another version of the contract. Its street is taken from the version shown first. */
export const contractInVersion = (
  answer: ContractAnswer,
  record: PrintedRecord,
  before: PrintedContract,
): PrintedContract => ({
  ...answer,
  record,
  contract_details: answer.contract_details && {
    ...answer.contract_details,
    streetsector: before.contract_details?.streetsector ?? null,
  },
})

/** Returns the term, such as "3 years", or an empty string if it does not consist of whole years. */
export function contractTerm(start: string | null, end: string | null): string {
  if (!start || !end) return ''
  // The last day is included, so January to December is one year.
  const next = addDays(end, 1)
  const years = Math.floor(wholeMonths(start, next) / 12)
  if (years < 1 || addMonths(start, years * 12) !== next) return ''
  return `${years} ${years > 1 ? 'years' : 'year'}`
}

const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(', ')
const LIFT: PaperColumn[] = [
  { text: 'Lift Code' },
  { text: 'Block/ Wing', grow: 0.8 },
  { text: 'Lo No/MOD No' },
]
const liftCells = (lift: PrintedLift) => [
  lift.lift_code ?? '',
  lift.block_wing ?? '',
  lift.reference_value ?? '',
]

const priceTable = (rows: readonly PriceRow[]): PaperTable => ({
  framed: true,
  columns: [
    ...LIFT,
    { text: 'Contract Type', grow: 1.4 },
    { text: 'Contract Basic Value', grow: 1.4 },
    { text: 'Tax', grow: 0.6 },
    { text: 'Total Contract Value', grow: 1.4 },
  ].map((column) => ({ ...column, align: 'center' })),
  rows: rows.map((row) => [
    ...liftCells(row),
    row.policy_name ?? '',
    fixtwo_Values_amt(row.basic_amount),
    String(row.tax_percent ?? ''),
    fixtwo_Values_amt(row.total_amount),
  ]),
})

function sumsOf(rows: readonly PriceRow[]): PaperTable {
  const basic = sumOfPrinted(rows.map((row) => row.basic_amount))
  const total = sumOfPrinted(rows.map((row) => row.total_amount))
  return sumTable([
    ['Basic Value', fixtwo_Values_amt(basic)],
    ['Tax', fixtwo_Values_amt(sumOf([total, -basic]))],
    ['Total', fixtwo_Values_amt(total)],
  ])
}

const liftTable = (rows: readonly LiftDetail[]): PaperTable => ({
  framed: true,
  columns: [...LIFT, { text: 'Lift Make' }, { text: 'Location', grow: 1.4 }, { text: 'Type' }].map(
    (column) => ({ ...column, head: 'center' }),
  ),
  rows: rows.map((row) => [...liftCells(row), row.liftmake ?? '', row.location ?? '', row.lifttype ?? '']),
})

const serviceTable = (services: readonly Partial<Service>[]): PaperTable => ({
  framed: true,
  columns: [{ text: 'Contract Type' }, { text: 'Service' }, { text: 'How often' }],
  rows: services.map((row) => [row.policy_name ?? '', row.visit_type_name ?? '', row.frequency_name ?? '']),
})

const text = (words: string | null | undefined): PaperBlock[] => (words ? [{ text: words }] : [])

/** Returns a text about the lifts. If it is not the same for all of them, each text names its lifts. */
function textOfLifts(lifts: readonly LiftDetail[], field: 'lift_category' | 'inclusion' | 'exclusion') {
  const groups = groupByFirst(lifts, (lift) => lift[field])
  if (groups.length === 1) return text(lifts[0]![field])
  return groups.flatMap((group): PaperBlock[] => {
    const words = text(group[0]![field])
    return words.length
      ? [{ text: joined(...group.map(({ lift_code }) => lift_code)), strong: true }, ...words]
      : []
  })
}

function scopeBlocks(scope: ContractAnswer['scopeofwork']): PaperBlock[] {
  if (typeof scope === 'string') return text(scope)
  const services = [scope ?? []]
    .flat()
    .filter((row) => row.policy_name || row.visit_type_name || row.frequency_name)
  return services.length ? [serviceTable(services)] : []
}

/** Content up to this size always fits on one page with the signatures. */
const SHORT = { letters: 1500, rows: 10 }

/** Adds the signatures, and keeps them on one page with the end of the contract. */
function signed(blocks: readonly PaperBlock[], signatures: PaperTable): PaperBlock[] {
  const [before, last] = [blocks.slice(0, -1), blocks.at(-1)]
  if (last && 'text' in last) {
    const lines = last.text.split('\n')
    const end = lines.pop()!
    const rest = lines.length ? [{ ...last, text: lines.join('\n') }] : []
    if (end.length <= SHORT.letters)
      return [...before, ...rest, { together: [{ ...last, text: end }, signatures] }]
  }
  if (last && 'rows' in last && last.rows.length <= SHORT.rows)
    return [...before, { together: [last, signatures] }]
  return [...blocks, signatures]
}

/** Returns the signatures as a table with a single row, because rows are never split between pages. */
const signatures = (...parties: string[]): PaperTable => ({
  framed: true,
  columns: parties.map((party) => ({ text: `For ${party}` })),
  rows: [parties.map(() => '\n\n\n\nName, date and signature')],
})

/** Returns a contract for both sides to sign. */
export function ContractNew(printed: PrintedContract, entity: string): PaperBlock[] {
  const { data, lift_details, contract_details: head, scopeofwork, record } = printed
  const [first] = data
  if (!head || !first) return [{ text: 'This contract has no periods yet.' }]
  const start = data.flatMap((row) => row.start_date ?? []).sort()[0] ?? null
  const end =
    data
      .flatMap((row) => row.end_date ?? [])
      .sort()
      .at(-1) ?? null
  const term = contractTerm(start, end)
  const customer = head.customername ?? record.data?.customername ?? 'the customer'

  const sections: [title: string, blocks: PaperBlock[]][] = [
    ['Lifts and prices', [priceTable(data), sumsOf(data)]],
    ['Payment', paymentBlocks(record)],
    ['Description of the lifts', lift_details.length ? [liftTable(lift_details)] : []],
    ['Lift category', textOfLifts(lift_details, 'lift_category')],
    ['Included', textOfLifts(lift_details, 'inclusion')],
    ['Not included', textOfLifts(lift_details, 'exclusion')],
    ['Scope of work', scopeBlocks(scopeofwork)],
    ...withTerms(record.terms ?? []).map(({ name, terms_and_conditions }): [string, PaperBlock[]] => [
      name,
      text(terms_and_conditions.map(({ term }, place) => `${place + 1}. ${term}`).join('\n')),
    ]),
  ]
  return [
    { heading: entity },
    { heading: 'Contract for the maintenance of lifts' },
    {
      halves: [
        [
          { text: customer, strong: true },
          {
            text: [
              joined(head.plotno, head.streetsector, head.landmark),
              joined(head.city_name, head.pincode),
            ].join('\n'),
          },
        ],
        [
          {
            facts: [
              ['Contract No', head.contract_no ?? ''],
              ['Customer', head.cust_code ?? record.data?.cust_code ?? ''],
              ...(term ? [['Term', term] as [string, string]] : []),
              ['Period', `${shownDate(start)} to ${shownDate(end)}`],
              ['Type of Contract', joined(...new Set(data.map(({ policy_name }) => policy_name)))],
            ],
          },
        ],
      ],
      grow: [1, 1],
    },
    ...signed(
      sections
        .filter(([, blocks]) => blocks.length)
        .flatMap(([title, blocks], place) => [{ heading: `${getRoman(place + 1)}. ${title}` }, ...blocks]),
      signatures(customer, entity),
    ),
  ]
}

/** Returns the number of the contract as a file name, without characters that are not allowed there. */
export const fileNameOf = ({ contract_details }: PrintedContract) =>
  (contract_details?.contract_no ?? 'Contract').replace(/\W+/g, '-')
