import type { Column } from '@/kit/lists/record-rows'
import { figureIfAny } from '@/kit/values/amounts'
import type { Id } from '@/kit/values/ids'

/** A line of the server's report on a goal, with two entries like "Apr-Target-100". */
export interface ReportedGoal {
  goal_id: Id
  goal: string
  result1: string
  result2: string
}

export type ReportRow = Record<string, unknown> & { id: Id; goal: string }

const RESULTS = ['result1', 'result2'] as const

/** Returns the column that an entry belongs to, and its value. */
function read(text: string) {
  const [first = '', second = '', value = '', below = ''] = String(text ?? '').split('-')
  return { first, key: `${first} ${second}`, value: value || (below && `-${below}`) }
}

/** Returns a row for each goal and a column for each label, in the order in which they first occur. */
export function reportTable(reported: readonly ReportedGoal[]): {
  columns: Column<ReportRow>[]
  rows: ReportRow[]
} {
  const columns: Column<ReportRow>[] = [{ text: 'Goal', value: 'goal', width: 240 }]
  const rows = new Map<string, ReportRow>()
  const seen = { result1: new Set(['goal']), result2: new Set(['goal']) }
  for (const line of reported) {
    const id = String(line.goal_id)
    if (!rows.has(id)) rows.set(id, { id: line.goal_id, goal: line.goal })
    for (const result of RESULTS) {
      const { first, key, value } = read(line[result])
      rows.get(id)![key] = value
      if (seen[result].has(first)) continue
      seen[result].add(first)
      columns.push({ text: key, value: key, align: 'end', format: figureIfAny })
    }
  }
  return { columns, rows: [...rows.values()] }
}
