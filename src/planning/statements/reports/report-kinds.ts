import { MONTH_HEADS, MONTHS } from '../statement'
import type { KindName } from '../statement-kinds'

export interface ReportColumn {
  text: string
  /** The field of a row. */
  value: string
  /** Whether to format the value as an amount in the chosen unit or as a ratio. Default: unchanged. */
  written?: 'amount' | 'ratio'
  sortable?: boolean
}

/** A table of a report. All of them have columns for the months and the year to date. */
export interface ReportTable {
  tab: string
  address: string
  /** Whether the server may not offer the table at all. */
  mayBeMissing?: boolean
  /** Sent to addresses that return several tables. */
  kind?: string
  /** The field with the name of each row. */
  name: string
  columns: ReportColumn[]
  /** The columns of the workbook, which contains plain values. */
  exported: ReportColumn[]
  file: string
}

export interface ReportKind {
  title: string
  /** The address that returns the years to choose from. */
  years: string
  companies: string
  divisions: string
  /** Whether the request for the stock table includes the previous year. */
  sendsPreviousYear: boolean
  tables: ReportTable[]
  /** Names of rows that are highlighted, in groups from the most important one down. */
  emphasis: readonly (readonly string[])[]
}

const months = (written: ReportColumn['written'] = 'amount'): ReportColumn[] => [
  ...MONTHS.map((month) => ({ text: MONTH_HEADS[month], value: month, written })),
  { text: 'YTD', value: 'ytd', written },
]
const previous = (written: ReportColumn['written'] = 'amount'): ReportColumn => ({
  text: 'Previous Year',
  value: 'previous_year',
  written,
})
const percent = (value: string, more: Partial<ReportColumn> = {}): ReportColumn => ({
  text: '%',
  value,
  ...more,
})

const NAMES =
  'April May June July August September October November December January February March YTD'.split(' ')

const exported = (text: string, name: string, august = 'Augest'): ReportColumn[] => [
  previous(),
  { text, value: name },
  ...months().map(({ value }, place) => ({ text: value === 'aug' ? august : NAMES[place]!, value })),
]

type Files = Record<'particulars' | 'stock' | 'cashFlow' | 'ratio' | 'balanceSheet', string>

interface Differences {
  /** The address of the particulars. `statements` returns the cash flow, ratios and balance sheet. */
  particulars: string
  stock: string
  statements: string
  /** The fields with the shares of revenue, for the previous year and for the current one. */
  shares: [before: string, now: string]
  august: string
  files: Files
}

const tables = (kind: Differences): ReportTable[] => [
  {
    tab: 'Particulars',
    address: kind.particulars,
    name: 'particular',
    columns: [
      percent(kind.shares[0], { sortable: true }),
      previous(),
      { text: 'Particulars', value: 'particular' },
      ...months(),
      percent(kind.shares[1]),
    ],
    exported: exported('Particular', 'particular', kind.august),
    file: kind.files.particulars,
  },
  {
    tab: 'Stock',
    address: kind.stock,
    name: 'stock',
    columns: [previous(), { text: 'Stock', value: 'stock' }, ...months()],
    exported: exported('Stock', 'stock', 'August'),
    file: kind.files.stock,
  },
  {
    tab: 'Cash Flow',
    address: kind.statements,
    mayBeMissing: true,
    kind: 'cash_flow',
    name: 'cash_flow',
    columns: [previous(), { text: 'Cash Flow', value: 'cash_flow' }, ...months()],
    exported: exported('Particular', 'cash_flow'),
    file: kind.files.cashFlow,
  },
  {
    tab: 'Ratio',
    address: kind.statements,
    mayBeMissing: true,
    kind: 'ratio',
    name: 'ratio',
    columns: [
      previous('ratio'),
      { text: 'Ratio', value: 'ratio' },
      ...months('ratio'),
      percent('ytd_percent'),
    ],
    exported: exported('Particular', 'ratio'),
    file: kind.files.ratio,
  },
  {
    tab: 'Balance Sheet',
    address: kind.statements,
    mayBeMissing: true,
    kind: 'balance_sheet',
    name: 'balance_sheet',
    columns: [previous(), { text: 'Balance Sheet', value: 'balance_sheet' }, ...months()],
    exported: exported('Particular', 'balance_sheet'),
    file: kind.files.balanceSheet,
  },
]

const LESSER = [
  ['GP', 'Total Cost'],
  ['COGS', 'Retained Earnings', 'EBIDTA', 'EBDT', 'PBT', 'PAT'],
]

export const reportKinds: Record<KindName, ReportKind> = {
  budget: {
    title: 'Budget report',
    years: 'finyear_distinct',
    companies: 'company_dropdown',
    divisions: 'division_name_dropdown',
    sendsPreviousYear: false,
    tables: tables({
      particulars: 'budget_report',
      stock: 'stock_report',
      statements: 'budget_statement_report',
      shares: ['curr_percentage', 'percentage'],
      august: 'Augest',
      files: {
        particulars: 'budget business Report',
        stock: 'budget stock Report',
        cashFlow: 'Budget Report cashflow',
        ratio: 'budget ratio Report',
        balanceSheet: 'Budget balance Report',
      },
    }),
    emphasis: [['Total Revenue'], ...LESSER],
  },
  actual: {
    title: 'Actual report',
    years: 'finyear_distinct_actual',
    companies: 'actual_company_dropdown',
    divisions: 'actual_division_name_dropdown',
    sendsPreviousYear: true,
    tables: tables({
      particulars: 'actual_report',
      stock: 'stock_actual_report',
      statements: 'actual_statement_report',
      shares: ['percentage', 'cur_percentage'],
      august: 'August',
      files: {
        particulars: 'Actual Report',
        stock: 'Actual Report',
        cashFlow: 'Actual Report',
        ratio: 'Actual Report',
        balanceSheet: 'Actual Report',
      },
    }),
    emphasis: [
      ['Total Revenue', 'Cash from Operations', 'Cash from Finance', 'Cash from Investments'],
      ...LESSER,
    ],
  },
}
