import { capitalize } from '@/kit/values/display-filters'
import type { HeatMap } from '@/kit/charts/heat-options'
import { readTimeStamp } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'

/** The score of a person in a month. */
export interface ScoreRow {
  mnth: string
  name: string
  score: number | string | null
}

const MONTHS = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')
const MONTH_NAME = /^(jan|feb|mar|apr|may|jun|jul|aug|sep|oct|nov|dec)[a-z]*\.?(?:\D*(\d{4}|\d\d))?$/i

/** Returns when the month in a label began, or null if it names no date. Labels without a year sort first. */
function timeOf(label: string): number | null {
  const [, month, year = '0'] = MONTH_NAME.exec(label.trim()) ?? []
  if (month) {
    const full = year.length === 2 ? 2000 + Number(year) : Number(year)
    return new Date(0).setUTCFullYear(full, MONTHS.indexOf(month.toLowerCase()))
  }
  return readTimeStamp(/^\d{4}-\d\d$/.test(label) ? `${label}-01` : label)?.valueOf() ?? null
}

/** Returns the months of the rows as column labels. */
export const monthsOf = (rows: readonly ScoreRow[]) => rows.map(({ mnth }) => capitalize(mnth))

/** Returns each label once, earliest month first. Labels without a date follow in their original order. */
function inOrder(labels: readonly string[]): string[] {
  const times = new Map(labels.map((label) => [label, timeOf(label) ?? Infinity]))
  return [...times.keys()].sort((a, b) => (times.get(a) === times.get(b) ? 0 : times.get(a)! - times.get(b)!))
}

/**
 * Returns the scores by month and person. If there are several for the same pair, the first one counts that
 * is not empty: someone may only have tickets, and no tasks.
 */
export function scoreMap(rows: readonly ScoreRow[], months: readonly string[]): HeatMap {
  const scores = new Map<string, number>()
  for (const { mnth, name, score } of rows) {
    const key = JSON.stringify([capitalize(mnth), name])
    if (!scores.has(key) && !isBlank(score)) scores.set(key, Number(score) || 0)
  }
  const columns = inOrder(months)
  const people = [...new Set(rows.map(({ name }) => name))]
  return {
    columns,
    rows: people,
    points: columns.flatMap((month, column) =>
      people.map((name, row) => [column, row, scores.get(JSON.stringify([month, name])) ?? 0] as const),
    ),
  }
}
