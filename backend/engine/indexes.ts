import type { Row } from './table'

type ById = ReadonlyMap<number, Row>

/** Values that can be written in many ways, so that an index of texts does not find them all. */
const MANY_WAYS = new Set(['true', 'false', 'null', 'undefined', ''])

/** The rows with one value, by id; those that came out of turn are put in order when somebody asks. */
interface Bucket {
  rows: Map<number, Row>
  last: number
  inOrder: boolean
}

/** The rows of a table by the values of its fields. An index begins with the first question and follows all changes. */
export class Indexes {
  private readonly fields = new Map<string, Map<string, Bucket>>()

  /** The rows that hold a value in a field, alone or in a list. */
  find(byId: ById, field: string, value: unknown): Row[] {
    const bucket = this.index(byId, field).get(String(value))
    return bucket ? rowsOf(bucket) : []
  }

  /** As few rows as the indexes give, among them all whose fields have these values. */
  narrow(byId: ById, asked: [field: string, value: unknown][]): Row[] {
    let fewest: Bucket | undefined
    for (const [field, value] of asked) {
      const text = String(value)
      if (MANY_WAYS.has(text)) continue
      const index = this.index(byId, field)
      // A switch means the same as the text that is asked for.
      if (index.get(text === '1' ? 'true' : 'false')?.rows.size) continue
      const bucket = index.get(text)
      if (!bucket?.rows.size) return []
      if (!fewest || bucket.rows.size < fewest.rows.size) fewest = bucket
    }
    return fewest ? rowsOf(fewest) : [...byId.values()]
  }

  /** A row has taken the place of another, is new, or has gone. */
  change(former: Row | undefined, row: Row | undefined) {
    for (const [field, index] of this.fields) {
      // A row that keeps its value also keeps its place.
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

/** A list is found by each of its elements. */
const keysOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.flat(Infinity).map(String) : [String(value)]
