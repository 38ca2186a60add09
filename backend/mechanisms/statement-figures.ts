import type { Row } from '../engine/table'

/** The months of a financial year, as fields of the statements. */
export const MONTHS = 'apr may jun jul aug sep oct nov dec jan feb mar'.split(' ')

/** The amounts of a month or a whole year, by name. */
interface Figures {
  of(name: string): number
  /** Returns the first amount of the period, and `last` the last one. In a single month they are the same. */
  first(name: string): number
  last(name: string): number
  /** Returns the increase of a balance since the previous month or year. */
  growth(name: string): number
}

/** A saved statement: its months, null where nothing has been entered, and the year to date. */
export interface Year {
  months: (Figures | null)[]
  whole: Figures
}

/** A line of a report, calculated in the same way for a month and a year. */
export interface Line {
  name: string
  value(figures: Figures): number
}

const amount = (value: unknown) => {
  const number = Number(value ?? 0)
  return Number.isFinite(number) ? number : 0
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

const EXPENSE = 1

const STOCK = ['Opening Stock', 'Closing Stock']

/**
 * Returns the amounts of a year. Balances continue from the year before, or from 0, until new ones are
 * entered: a month can have its sales before its balance sheet.
 */
export function readYear(rows: readonly Row[], before?: Year): Year {
  const named = new Map(rows.map((row) => [String(row.particular), row]))
  const at = (name: string, month = '') => amount(named.get(name)?.[month])
  /** Whether the row is a balance, whose last amount counts. Income and expenses add up instead. */
  const isBalance = (row?: Row) => !(Number(row?.flag) <= EXPENSE)
  const monthsWith = (isMeant: (row: Row) => boolean) =>
    MONTHS.filter((month) => rows.some((row) => isMeant(row) && amount(row[month]) !== 0))
  const filled = monthsWith(() => true)
  const balanced = monthsWith(isBalance)
  const stocked = monthsWith(({ particular }) => STOCK.includes(String(particular)))

  const opening = (name: string) => before?.whole.last(name) ?? 0
  /** Returns the balance after this many months. */
  const balance = (name: string, months = MONTHS.length) => {
    const latest = balanced.findLast((month) => MONTHS.indexOf(month) < months)
    return latest ? at(name, latest) : opening(name)
  }
  const last = (name: string) => (isBalance(named.get(name)) ? balance(name) : at(name, stocked.at(-1)))

  const figuresOf = (month: string, place: number): Figures => {
    const of = (name: string) => (isBalance(named.get(name)) ? balance(name, place + 1) : at(name, month))
    return { of, first: of, last: of, growth: (name) => of(name) - balance(name, place) }
  }
  return {
    months: MONTHS.map((month, place) => (filled.includes(month) ? figuresOf(month, place) : null)),
    whole: {
      of: (name) => (isBalance(named.get(name)) ? last(name) : sum(filled.map((month) => at(name, month)))),
      first: (name) => at(name, stocked[0]),
      last,
      growth: (name) => last(name) - opening(name),
    },
  }
}

const INCOME = ['Revenue from Products', 'Revenue from Services', 'Other Services']
const COSTS = ['Direct Expenses', 'Man Power', 'Admin Expenses', 'Marketing Expenses', 'Other Expenses']
const INVESTED = ['Fixed Assets', 'Investments']
const MONEY = ['Bank', 'Cash']
const OTHER_CURRENT_ASSETS = ['Linked To Debtors', 'Inventory', 'Advances', 'Other current assets']
const OWN_FUNDS = ['Promoter Funds', 'Retained Earnings']
const LOANS = ['Secured Loans', 'Unsecured Loans']
const CURRENT_LIABILITIES = ['Overdraft', 'Payables', 'Provision', 'Other current liabilities']

const all = ({ of }: Figures, names: string[]) => sum(names.map(of))
const grown = ({ growth }: Figures, names: string[]) => sum(names.map(growth))

const revenue = (figures: Figures) => all(figures, INCOME)
const goodsSold = ({ of }: Figures) => of('Opening Stock') + of('Purchases') - of('Closing Stock')
const gross = (figures: Figures) => revenue(figures) - goodsSold(figures)
const costs = (figures: Figures) => all(figures, COSTS)
const operating = (figures: Figures) => gross(figures) - costs(figures)
const beforeDepreciation = (figures: Figures) => operating(figures) - figures.of('Finance Expenses')
const beforeTax = (figures: Figures) => beforeDepreciation(figures) - figures.of('Depreciation')
const profit = (figures: Figures) => beforeTax(figures) - figures.of('Taxes')

export const businessLines: Line[] = [
  { name: 'Total Revenue', value: revenue },
  { name: 'COGS', value: goodsSold },
  { name: 'GP', value: gross },
  { name: 'Total Cost', value: costs },
  { name: 'EBIDTA', value: operating },
  { name: 'EBDT', value: beforeDepreciation },
  { name: 'PBT', value: beforeTax },
  { name: 'PAT', value: profit },
  { name: 'Retained Earnings', value: (figures) => profit(figures) - figures.of('Dividend') },
]

export const stockLines: Line[] = [
  { name: 'Opening Stock', value: ({ first }) => first('Opening Stock') },
  { name: 'Purchases', value: ({ of }) => of('Purchases') },
  { name: 'Closing Stock', value: ({ last }) => last('Closing Stock') },
]

/** The sum of these lines is the increase in bank and cash. */
export const cashFlowLines: Line[] = [
  {
    name: 'Cash from Operations',
    value: (figures) =>
      profit(figures) +
      figures.of('Depreciation') -
      grown(figures, OTHER_CURRENT_ASSETS) +
      grown(figures, CURRENT_LIABILITIES),
  },
  {
    name: 'Cash from Finance',
    value: (figures) => grown(figures, ['Promoter Funds', ...LOANS]) - figures.of('Dividend'),
  },
  {
    name: 'Cash from Investments',
    value: (figures) => -(grown(figures, INVESTED) + figures.of('Depreciation')),
  },
]

const currentAssets = (figures: Figures) => all(figures, [...MONEY, ...OTHER_CURRENT_ASSETS])

export const ratioLines: Line[] = [
  { name: 'GP to Revenue', value: (figures) => gross(figures) / revenue(figures) },
  { name: 'EBIDTA to Revenue', value: (figures) => operating(figures) / revenue(figures) },
  { name: 'PAT to Revenue', value: (figures) => profit(figures) / revenue(figures) },
  {
    name: 'Current Assets to Current Liabilities',
    value: (figures) => currentAssets(figures) / all(figures, CURRENT_LIABILITIES),
  },
  { name: 'Loans to Own Funds', value: (figures) => all(figures, LOANS) / all(figures, OWN_FUNDS) },
]

const balances = (names: string[]): Line[] => names.map((name) => ({ name, value: ({ of }) => of(name) }))
const side = (total: string, names: string[]): Line[] => [
  ...balances(names),
  { name: total, value: (figures) => all(figures, names) },
]

export const balanceSheetLines: Line[] = [
  ...side('Total Assets', [...INVESTED, ...MONEY, ...OTHER_CURRENT_ASSETS]),
  ...side('Total Liabilities', [...OWN_FUNDS, ...LOANS, ...CURRENT_LIABILITIES]),
]
