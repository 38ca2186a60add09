import type { Handler } from '../engine/call'
import type { Row } from '../engine/table'
import { list } from './list'

/** The rows that a record has in a report, with how many they are and the latest of their dates. */
export function reportRows(name: string, by: string, date: string): Handler {
  const read = list(name, { by: `${by} entity_id` })
  return (call) => {
    // The token names the tenant already.
    call.query.passOver('sub_domain')
    const { data } = read(call) as { data: Row[] }
    const dates = data.flatMap((row) => row[date] ?? []).map(String)
    return { data, count: [{ count: data.length, max_date: dates.sort().at(-1) ?? null }] }
  }
}
