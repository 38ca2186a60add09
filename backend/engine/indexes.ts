import type { Row } from './table'

type ById = ReadonlyMap<number, Row>

/** Values that can be stored in several forms, so an index by text would miss some rows. */
const MANY_WAYS = new Set(['true', 'false', 'null', 'undefined', ''])

/** The rows that share a value, by id. If rows were added out of order, they are sorted on the next read. */
interface Bucket {
  rows: Map<number, Row>
  last: number
  inOrder: boolean
}

/** Indexes the rows of a table by the values of its fields. Each index is built on first use. */
export class Indexes {
  private readonly fields = new Map<string, Map<string, Bucket>>()

  /** Returns the rows whose field has this value, alone or in a list. */
  find(byId: ById, field: string, value: unknown): Row[] {
    const bucket = this.index(byId, field).get(String(value))
    return bucket ? rowsOf(bucket) : []
  }

  /** Returns candidates from the most selective index: all rows with these values, and maybe others. */
  narrow(byId: ById, asked: [field: string, value: unknown][]): Row[] {
    let fewest: Bucket | undefined
    for (const [field, value] of asked) {
      const text = String(value)
      if (MANY_WAYS.has(text)) continue
      const index = this.index(byId, field)
      // The index misses booleans, which match by meaning: "1" equals true, anything else false.
      if (index.get(text === '1' ? 'true' : 'false')?.rows.size) continue
      const bucket = index.get(text)
      if (!bucket?.rows.size) return []
      if (!fewest || bucket.rows.size < fewest.rows.size) fewest = bucket
    }
    return fewest ? rowsOf(fewest) : [...byId.values()]
  }

  /** Updates the indexes after a row was added, replaced or removed. */
  change(former: Row | undefined, row: Row | undefined) {
    for (const [field, index] of this.fields) {
      // If the value is the same, the row keeps its place in the index.
      if (former && former[field] !== row?.[field]) {
        for (const key of keysOf(former[field])) index.get(key)?.rows.delete(former.id)
      }
      if (row) add(index, field, row)
    }
  }

  private index(byId: ById, field: string) {
    let index = this.fields.get(field)
    if (!index) {
      index = new Map()
      this.fields.set(field, index)
      for (const row of byId.values()) add(index, field, row)
    }
    return index
  }
}

function rowsOf(bucket: Bucket): Row[] {
  if (!bucket.inOrder) {
    bucket.rows = new Map([...bucket.rows].sort(([one], [other]) => one - other))
    bucket.inOrder = true
  }
  return [...bucket.rows.values()]
}

function add(index: Map<string, Bucket>, field: string, row: Row) {
  for (const key of keysOf(row[field])) {
    let bucket = index.get(key)
    if (!bucket) index.set(key, (bucket = { rows: new Map(), last: 0, inOrder: true }))
    if (row.id < bucket.last && !bucket.rows.has(row.id)) bucket.inOrder = false
    bucket.last = Math.max(bucket.last, row.id)
    bucket.rows.set(row.id, row)
  }
}

/** Returns the index keys of a value. A list has one for each element. */
const keysOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.flat(Infinity).map(String) : [String(value)]
