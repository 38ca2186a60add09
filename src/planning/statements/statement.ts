import { fixtwo_Values, round_fixtwo_Values } from '@/kit/values/amounts'
import type { Id } from '@/kit/values/ids'

/** The financial year runs from April to March. */
export const MONTHS = [
  'apr',
  'may',
  'jun',
  'jul',
  'aug',
  'sep',
  'oct',
  'nov',
  'dec',
  'jan',
  'feb',
  'mar',
] as const
export type Month = (typeof MONTHS)[number]
export type AmountField = Month | 'total'

/** What stands above the months: "Apr" on most screens, a few spelt otherwise where a statement is entered. */
export type MonthHeads = Record<Month, string>
export const MONTH_HEADS = Object.fromEntries(
  MONTHS.map((month) => [month, month[0]!.toUpperCase() + month.slice(1)]),
) as MonthHeads
export const ENTRY_HEADS: MonthHeads = {
  ...MONTH_HEADS,
  jun: 'jun',
  jul: 'july',
  jan: 'jan',
  feb: 'feb',
  mar: 'march',
}

/** Whose statement it is, and of which year. */
export interface StatementHeader {
  id: Id
  company: string | null
  fin_year: string | null
  /** The division. */
  name_id: Id | null
  /** The division's name, in lists. */
  name?: string | null
}

/** The sections in the order of their tabs; rows are stored with the place of theirs. */
export const SECTIONS = ['income', 'expense', 'assets', 'liabilities'] as const
export type Section = (typeof SECTIONS)[number]

/** "Income" */
export const sectionName = (section: Section) => section[0]!.toUpperCase() + section.slice(1)
export const flagOf = (section: Section) => SECTIONS.indexOf(section)

export type Amount = string | number | null

/** One particular of a statement, month by month. All but income stands in a group, which bears its section's name. */
export type StatementRow = {
  /** Missing until the row is stored, null while it is stored under an id that is not known here. */
  id?: Id | null
  sno: number
  particular: string
} & Record<AmountField, Amount> &
  Partial<Record<Section, string | null>>

/** What a statement consists of: particulars by section and group, in their order. */
const PARTICULARS: Record<Section, Record<string, string[]>> = {
  income: { '': ['Revenue from Products', 'Revenue from Services', 'Other Services'] },
  expense: {
    COGS: ['Opening Stock', 'Purchases', 'Closing Stock', 'Total'],
    'Direct Expenses': ['Direct Expenses'],
    'Indirect expenses': [
      'Man Power',
      'Admin Expenses',
      'Marketing Expenses',
      'Finance Expenses',
      'Other Expenses',
      'Indirect Total',
    ],
    Depreciation: ['Depreciation'],
    Taxes: ['Taxes'],
    Dividend: ['Dividend'],
  },
  assets: {
    '': ['Fixed Assets', 'Investments', 'Particular Total'],
    'Current Assets': [
      'Bank',
      'Cash',
      'Linked To Debtors',
      'Inventory',
      'Advances',
      'Other current assets',
      'Current Assets Total',
    ],
  },
  liabilities: {
    '': ['Promoter Funds', 'Retained Earnings', 'Secured Loans', 'Unsecured Loans'],
    'Current liabilities': [
      'Overdraft',
      'Payables',
      'Provision',
      'Other current liabilities',
      'Liabilities Total',
    ],
  },
}

/** These follow from the rows of their group and are stored empty. */
const COMPUTED = new Map<string, Section>([
  ['Total', 'expense'],
  ['Indirect Total', 'expense'],
  ['Particular Total', 'assets'],
  ['Current Assets Total', 'assets'],
  ['Liabilities Total', 'liabilities'],
])
export const isComputed = ({ particular }: Pick<StatementRow, 'particular'>) => COMPUTED.has(particular)

/** What is left in stock at the end of a month lowers the cost of the goods sold, and is an asset. */
export const isClosingStock = ({ particular }: StatementRow) => particular === 'Closing Stock'
export const isInventory = ({ particular }: StatementRow) => particular === 'Inventory'

export const NOTHING = Object.fromEntries(MONTHS.map((month) => [month, null])) as Record<Month, null>

/** The rows of a new statement. */
export function emptyRows(section: Section): StatementRow[] {
  const groups = Object.entries(PARTICULARS[section])
  return groups
    .flatMap(([group, names]) => names.map((particular) => ({ group, particular })))
    .map(({ group, particular }, index) => ({
      sno: index + 1,
      particular,
      ...(section === 'income' ? {} : { [section]: group }),
      ...NOTHING,
      total: COMPUTED.has(particular) ? null : '0.00',
    }))
}

/** A statement can have been left before all of its rows were stored: those that are missing are added empty. */
export function completed(section: Section, stored: readonly StatementRow[]): StatementRow[] {
  const names = new Set(stored.map(({ particular }) => particular))
  const missing = emptyRows(section).filter(({ particular }) => !names.has(particular))
  return missing.length ? [...stored, ...missing].sort((a, b) => a.sno - b.sno) : [...stored]
}

/** Many decimals of a sum are noise: 0.1 + 0.2 is 0.3. */
const sum = (numbers: number[]) => Number(numbers.reduce((total, number) => total + number, 0).toFixed(6))

/** Cells that hold no number count nothing in sums over several rows. */
const counted = (amount: Amount) => Number(amount) || 0

/** The sum of a row's months, and "NaN" as soon as one of them is no number. */
function rowTotal(row: Readonly<Record<Month, Amount>>): string {
  const total = sum(MONTHS.map((month) => Number(row[month])))
  return Number.isNaN(total) ? 'NaN' : fixtwo_Values(total)
}

/** Puts amounts into a row, whose total follows. */
export function enter(row: StatementRow, amounts: Partial<Record<Month, Amount>>) {
  Object.assign(row, amounts)
  row.total = rowTotal(row)
}

/** "Closing Stock" stands among the assets as well. */
export function closingStock_alias_inventory(stock: StatementRow, assets: readonly StatementRow[]) {
  const inventory = assets.find(isInventory)
  if (inventory) enter(inventory, Object.fromEntries(MONTHS.map((month) => [month, stock[month]])))
}

/** What a computed row holds in a column: the sum of its group, less what is left in stock. */
export function computedCell(rows: readonly StatementRow[], row: StatementRow, column: AmountField): number {
  const section = COMPUTED.get(row.particular)!
  const group = rows.filter((other) => other[section] === row[section] && !isComputed(other))
  return sum(group.map((other) => (isClosingStock(other) ? -1 : 1) * counted(other[column])))
}

const CALENDAR: readonly Month[] = [...MONTHS.slice(9), ...MONTHS.slice(0, 9)]

/** The months, as the calendar goes, in which assets and liabilities differ by more than they are rounded. */
export function unbalancedMonths(assets: readonly StatementRow[], liabilities: readonly StatementRow[]) {
  const whole = (rows: readonly StatementRow[], month: Month) =>
    round_fixtwo_Values(sum(rows.map((row) => (isComputed(row) ? 0 : counted(row[month])))), true)
  return CALENDAR.filter((month) => whole(assets, month) !== whole(liabilities, month))
}

export const balanceMessage = (months: readonly Month[]) =>
  `Balance Sheet ${months.join(',')} is Not Maching For Assets & Liabilites`
