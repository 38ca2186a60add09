import type { Call, Calls, Handler } from '../../engine/call'
import { Refusal } from '../../engine/refusal'
import { visibleRows } from '../../engine/scope'
import { same } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { yearBefore } from '../../mechanisms/performance/appraisal-year'
import {
  balanceSheetLines,
  businessLines,
  cashFlowLines,
  MONTHS,
  ratioLines,
  readYear,
  stockLines,
  type Line,
  type Year,
} from '../../mechanisms/statement-figures'
import { findTable } from '../../tables'

type Kind = 'budget' | 'actual'

const view = (kind: Kind) => list(`${kind}_entry`, { by: 'id=type flag entity_id' })

const headers = (call: Call, kind: Kind) => visibleRows(call, findTable(kind)).filter(({ active }) => active)

/** Returns the distinct values of a field in the active statements of a kind. */
const valuesOf = (call: Call, kind: Kind, field: string) => [
  ...new Set(headers(call, kind).flatMap((row) => row[field] || [])),
]

const years =
  (kind: Kind): Handler =>
  (call) => ({
    data: valuesOf(call, kind, 'fin_year')
      .sort((a, b) => String(b).localeCompare(String(a)))
      .map((fin_year) => ({ fin_year })),
  })

const companies =
  (kind: Kind): Handler =>
  (call) => ({ data: valuesOf(call, kind, 'company') })

const divisions =
  (kind: Kind): Handler =>
  (call) => ({
    data: valuesOf(call, kind, 'name_id').flatMap((id) => {
      const division = call.records.get('division', id)
      return division ? [{ id: division.id, name: division.name }] : []
    }),
  })

/** Returns a year of the company and division asked for, from the newest statement that has rows. */
function yearOf(call: Call, kind: Kind, fin_year: string, before?: Year): Year | undefined {
  const { query, records } = call
  const asked = { fin_year, name_id: query.one('name_id'), company: query.one('company') }
  const rows = headers(call, kind)
    .filter((header) => Object.entries(asked).every(([field, value]) => same(header[field], value ?? '')))
    .map(({ id }) => records.holding(`${kind}_entry`, 'type', id))
    .findLast(({ length }) => length)
  return rows && readYear(rows, before)
}

/** Returns the call for a report by month, with the previous year and the year to date. */
function report(
  kind: Kind,
  linesOf: (call: Call) => Line[],
  more: (line: Line, year: Year, before?: Year) => object = () => ({}),
): Handler {
  return (call) => {
    const label = call.query.one('fin_year') ?? ''
    const before = yearOf(call, kind, yearBefore(label), yearOf(call, kind, yearBefore(yearBefore(label))))
    const year = yearOf(call, kind, label, before)
    const lines = linesOf(call)
    if (!year) return { data: [] }
    return {
      data: lines.map((line) => ({
        previous_year: before ? rounded(line.value(before.whole)) : 0,
        ...Object.fromEntries(MONTHS.map((month, place) => [month, monthOf(line, year, place)])),
        ytd: rounded(line.value(year.whole)),
        ...more(line, year, before),
      })),
    }
  }
}

/** Returns the value of a line in a month, or null if that month has not been filled in. */
const monthOf = ({ value }: Line, { months }: Year, place: number) => {
  const month = months[place]
  return month ? rounded(value(month)) : null
}

const rounded = (value: number) => (Number.isFinite(value) ? Number(value.toFixed(4)) : 0)

/** Returns a line's percentage of the revenue. */
const share = ({ value }: Line, year?: Year) =>
  year ? Number(rounded((100 * value(year.whole)) / businessLines[0]!.value(year.whole)).toFixed(2)) : 0

const statements: Record<string, Line[]> = {
  cash_flow: cashFlowLines,
  ratio: ratioLines,
  balance_sheet: balanceSheetLines,
}

function statementReport(kind: Kind): Handler {
  return (call) => {
    const asked = call.query.one('kind') ?? ''
    const lines = Object.hasOwn(statements, asked) ? statements[asked] : undefined
    if (!lines) throw new Refusal(422, 'This report does not exist.')
    const named = ({ name, value }: Line, year: Year) => ({
      particular: name,
      [asked]: name,
      ...(asked === 'ratio' ? { ytd_percent: Number((100 * rounded(value(year.whole))).toFixed(2)) } : {}),
    })
    return report(kind, () => lines, named)(call)
  }
}

const stock = (kind: Kind) =>
  report(
    kind,
    ({ query }) => {
      query.passOver('previous_year')
      return stockLines
    },
    ({ name }) => ({ stock: name }),
  )

/** Views and reports of budgets and actual figures. Plain calls save them. */
export const statementCalls: Calls = {
  'GET budget_view': view('budget'),
  'GET actual_view': view('actual'),

  'GET finyear_distinct': years('budget'),
  'GET finyear_distinct_actual': years('actual'),
  'GET company_dropdown': companies('budget'),
  'GET actual_company_dropdown': companies('actual'),
  'GET division_name_dropdown': divisions('budget'),
  'GET actual_division_name_dropdown': divisions('actual'),

  // `percentage` is that of the current year in one report, and of the previous year in the other.
  'GET budget_report': report(
    'budget',
    () => businessLines,
    (line, year, before) => ({
      particular: line.name,
      curr_percentage: share(line, before),
      percentage: share(line, year),
    }),
  ),
  'GET actual_report': report(
    'actual',
    () => businessLines,
    (line, year, before) => ({
      particular: line.name,
      percentage: share(line, before),
      cur_percentage: share(line, year),
    }),
  ),
  'GET stock_report': stock('budget'),
  'GET stock_actual_report': stock('actual'),
  'GET budget_statement_report': statementReport('budget'),
  'GET actual_statement_report': statementReport('actual'),
}
