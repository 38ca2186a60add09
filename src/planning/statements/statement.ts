import { fixtwo_Values, round_fixtwo_Values } from '@/kit/values/amounts'
import type { Id } from '@/kit/values/ids'

/** The months of a financial year, from April to March. */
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

/** The headings of the months. Some are spelled differently where a new statement is entered. */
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

/** The company, the year and the division of a statement. */
export interface StatementHeader {
  id: Id
  company: string | null
  fin_year: string | null
  /** The id of the division. */
  name_id: Id | null
  /** The name of the division, which only lists include. */
  name?: string | null
}

/** The sections in the order of their tabs. Rows are saved with the position of their section. */
export const SECTIONS = ['income', 'expense', 'assets', 'liabilities'] as const
export type Section = (typeof SECTIONS)[number]

/** Returns the heading of a section: "Income". */
export const sectionName = (section: Section) => section[0]!.toUpperCase() + section.slice(1)
export const flagOf = (section: Section) => SECTIONS.indexOf(section)

export type Amount = string | number | null

/** A particular with its monthly amounts. The field named after its section holds its group, if any. */
export type StatementRow = {
  /** Missing until the row is saved. Null if it was saved, but its id is not known. */
  id?: Id | null
  sno: number
  particular: string
} & Record<AmountField, Amount> &
  Partial<Record<Section, string | null>>

/** The particulars of a statement by section and group, in their order. */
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

/** Rows that are calculated from their group, and saved without amounts. */
const COMPUTED = new Map<string, Section>([
  ['Total', 'expense'],
  ['Indirect Total', 'expense'],
  ['Particular Total', 'assets'],
  ['Current Assets Total', 'assets'],
  ['Liabilities Total', 'liabilities'],
])
export const isComputed = ({ particular }: Pick<StatementRow, 'particular'>) => COMPUTED.has(particular)

/** Whether the row is the closing stock. It lowers the cost of the goods sold, and is also an asset. */
export const isClosingStock = ({ particular }: StatementRow) => particular === 'Closing Stock'
export const isInventory = ({ particular }: StatementRow) => particular === 'Inventory'

export const NOTHING = Object.fromEntries(MONTHS.map((month) => [month, null])) as Record<Month, null>

/** Returns the rows of a new statement. */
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

/** Adds missing rows to a section, because a statement can be left before all of its rows are saved. */
export function completed(section: Section, stored: readonly StatementRow[]): StatementRow[] {
  const names = new Set(stored.map(({ particular }) => particular))
  const missing = emptyRows(section).filter(({ particular }) => !names.has(particular))
  return missing.length ? [...stored, ...missing].sort((a, b) => a.sno - b.sno) : [...stored]
}

/** Adds numbers without floating-point errors: 0.1 + 0.2 is 0.3. */
const sum = (numbers: number[]) => Number(numbers.reduce((total, number) => total + number, 0).toFixed(6))

/** Returns an amount for sums over several rows, where anything that is not a number counts as 0. */
const counted = (amount: Amount) => Number(amount) || 0

/** Returns the sum of a row's months, or "NaN" if one of them is not a number. */
function rowTotal(row: Readonly<Record<Month, Amount>>): string {
  const total = sum(MONTHS.map((month) => Number(row[month])))
  return Number.isNaN(total) ? 'NaN' : fixtwo_Values(total)
}

/** Enters amounts in a row and updates its total. */
export function enter(row: StatementRow, amounts: Partial<Record<Month, Amount>>) {
  Object.assign(row, amounts)
  row.total = rowTotal(row)
}

export const amountsOf = (row: StatementRow) =>
  Object.fromEntries(MONTHS.map((month) => [month, row[month]])) as Record<Month, Amount>

/** Copies the closing stock to "Inventory" in the assets. */
export function closingStock_alias_inventory(stock: StatementRow, assets: readonly StatementRow[]) {
  const inventory = assets.find(isInventory)
  if (inventory) enter(inventory, amountsOf(stock))
}

/** Returns the value of a calculated row in a column: the sum of its group, less the closing stock. */
export function computedCell(rows: readonly StatementRow[], row: StatementRow, column: AmountField): number {
  const section = COMPUTED.get(row.particular)!
  const group = rows.filter((other) => other[section] === row[section] && !isComputed(other))
  return sum(group.map((other) => (isClosingStock(other) ? -1 : 1) * counted(other[column])))
}

const CALENDAR: readonly Month[] = [...MONTHS.slice(9), ...MONTHS.slice(0, 9)]

/** Returns the months, from January on, in which the rounded assets and liabilities differ. */
export function unbalancedMonths(assets: readonly StatementRow[], liabilities: readonly StatementRow[]) {
  const whole = (rows: readonly StatementRow[], month: Month) =>
    round_fixtwo_Values(sum(rows.map((row) => (isComputed(row) ? 0 : counted(row[month])))), true)
  return CALENDAR.filter((month) => whole(assets, month) !== whole(liabilities, month))
}

export const balanceMessage = (months: readonly Month[]) =>
  `Balance Sheet ${months.join(',')} is Not Maching For Assets & Liabilites`
