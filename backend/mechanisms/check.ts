import type { Handler } from '../engine/call'
import { fieldOf } from '../engine/filters'
import { visibleRows } from '../engine/scope'
import { folded, same } from '../engine/values'
import { findTable } from '../tables'
import { question } from './list'

/** Values of a question that say where to look, not what for. */
const PLACES = new Set(['id', 'entity', 'entity_id', 'active'])

interface CheckOptions {
  /** The field behind the value sent, when the key does not name it. */
  field?: string
  /** Further keys that must hold the same: names are unique inside them. */
  within?: string[]
  /** Only active records count. */
  active?: boolean
}

/** The records that already hold a name; none when it is free. A given id is left out. */
export function check(name: string, { field, within = [], active }: CheckOptions = {}): Handler {
  const table = findTable(name)
  return (call) => {
    const asked = question(call)
    const key = asked.names.find((word) => !PLACES.has(word) && !within.includes(word))
    const wanted = folded(asked.one(key ?? ''))
    const entity = asked.one('entity_id') ?? asked.one('entity')
    const own = asked.one('id') ?? ''
    const places = within.flatMap((word) => {
      const place = asked.one(word)
      return place === undefined ? [] : [[word, place] as const]
    })
    const known = field ?? fieldOf(table, key ?? '') ?? table.title
    // Names are unique beyond the entities that a user sees, but common rows of other tenants stay hidden.
    const rows = table.common ? visibleRows(call, table) : call.records.all(name)
    return {
      data: rows
        .filter(
          (row) =>
            folded(row[known]) === wanted &&
            (!active || row.active !== false) &&
            !same(row.id, own) &&
            (!entity || (row.entity_id ?? undefined) === undefined || same(row.entity_id, entity)) &&
            places.every(([word, place]) => same(row[word], place)),
        )
        .map(({ id }) => ({ id, [known]: wanted })),
    }
  }
}
