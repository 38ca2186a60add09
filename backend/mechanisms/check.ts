import type { Handler } from '../engine/call'
import { fieldOf } from '../engine/filters'
import { visibleRows } from '../engine/scope'
import { folded, same } from '../engine/values'
import { findTable } from '../tables'
import { question } from './list'

/** Query keys that say where to look, rather than which value to look for. */
const PLACES = new Set(['id', 'entity', 'entity_id', 'active'])

interface CheckOptions {
  /** The field to compare. Default: the one that the query key names. */
  field?: string
  /** Further keys that must match too, for names that only have to be unique within them. */
  within?: string[]
  /** Whether only active records count. */
  active?: boolean
}

/** Returns a handler that lists the records with a name, except for the one with the given id. */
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
    // Names must be unique even where the user sees nothing, but common rows of other tenants stay hidden.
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
