import type { Handler } from '../engine/call'
import type { Row } from '../engine/table'
import { list } from './list'

/** Returns a handler for the rows that belong to a record in a report, with their number and latest date. */
export function reportRows(name: string, by: string, date: string): Handler {
  const read = list(name, { by: `${by} entity_id` })
  return (call) => {
    // The session already determines the tenant.
    call.query.passOver('sub_domain')
    const { data } = read(call) as { data: Row[] }
    const dates = data.flatMap((row) => row[date] ?? []).map(String)
    return { data, count: [{ count: data.length, max_date: dates.sort().at(-1) ?? null }] }
  }
}
