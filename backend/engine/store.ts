import { Indexes } from './indexes'
import type { Row } from './table'

/** The tenant key under which tables shared by all tenants are stored. */
export const COMMON = 'admin'

/** A row after a change. `row` is undefined if it was removed. */
interface Change {
  tenant: string
  table: string
  id: number
  row: Row | undefined
}

/** Storage that outlives the process, such as a file. */
export interface Keeper {
  load(take: (tenant: string, table: string, row: Row) => void): void
  save(changes: Change[]): void
  close(): void
}

interface Rows {
  byId: Map<number, Row>
  next: number
  /** Changes with every write. */
  version: number
  indexes: Indexes
  /** Whether another store uses the same map. The first write then copies it. */
  shared: boolean
}

interface Backup {
  rows: Rows
  byId: Map<number, Row>
  next: number
  touched: Set<number>
}

/** Holds all rows of all tenants in memory, and saves every write to a keeper if there is one. */
export class Store {
  private readonly tables = new Map<string, Rows>()
  private readonly results = new Map<string, { versions: string; result: unknown }>()
  private transaction: Map<string, Backup> | undefined

  constructor(private readonly keeper?: Keeper) {
    keeper?.load((tenant, table, row) => this.put(this.open(tenant, table), row))
  }

  get empty(): boolean {
    return this.tables.size === 0
  }

  /** All rows, each with its tenant and table. */
  get rows(): Change[] {
    return [...this.tables].flatMap(([key, { byId }]) => {
      const [tenant, table] = key.split('/') as [string, string]
      return [...byId.values()].map((row) => ({ tenant, table, id: row.id, row }))
    })
  }

  /** Takes over all rows of another store. A table is copied only when one of the two writes to it. */
  takeOver(other: Store) {
    for (const [key, rows] of other.tables) {
      rows.shared = true
      this.tables.set(key, { ...rows, indexes: new Indexes() })
    }
    this.keeper?.save(other.rows)
  }

  all(tenant: string, table: string): Row[] {
    return [...(this.tables.get(`${tenant}/${table}`)?.byId.values() ?? [])]
  }

  /** Returns the rows whose field has this value, alone or in a list. */
  holding(tenant: string, table: string, field: string, value: unknown): Row[] {
    const rows = this.tables.get(`${tenant}/${table}`)
    return rows ? rows.indexes.find(rows.byId, field, value) : []
  }

  /** Returns candidates from an index: all rows with these values, and maybe others. */
  narrow(tenant: string, table: string, asked: [field: string, value: unknown][]): Row[] {
    const rows = this.tables.get(`${tenant}/${table}`)
    return rows ? rows.indexes.narrow(rows.byId, asked) : []
  }

  /** Returns a cached result. It is calculated again only after one of its tables has changed. */
  kept<T>(name: string, places: [tenant: string, table: string][], work: () => T): T {
    const versions = places.map((place) => this.tables.get(place.join('/'))?.version ?? 0).join(' ')
    const known = this.results.get(name)
    if (known?.versions === versions) return known.result as T
    const result = work()
    this.results.set(name, { versions, result })
    return result
  }

  get(tenant: string, table: string, id: number): Row | undefined {
    return this.tables.get(`${tenant}/${table}`)?.byId.get(id)
  }

  insert(tenant: string, table: string, fields: Record<string, unknown>): Row {
    const rows = this.writable(tenant, table)
    const id = Number.isInteger(fields.id) ? Number(fields.id) : rows.next
    // `{ ...fields, id }` would give each row its own hidden class, which makes reading many rows slow.
    return this.write(tenant, table, id, Object.assign({ id }, fields, { id }))
  }

  update(tenant: string, table: string, row: Row): Row {
    return this.write(tenant, table, row.id, row)
  }

  remove(tenant: string, table: string, id: number) {
    this.write(tenant, table, id, undefined)
  }

  /** Saves all writes of the action, or none if it throws. */
  atomically<T>(action: () => T): T {
    if (this.transaction) return action()
    const backups = (this.transaction = new Map<string, Backup>())
    try {
      const result = action()
      this.keeper?.save(
        [...backups].flatMap(([key, { rows, touched }]) => {
          const [tenant, table] = key.split('/') as [string, string]
          return [...touched].map((id) => ({ tenant, table, id, row: rows.byId.get(id) }))
        }),
      )
      return result
    } catch (error) {
      for (const { rows, byId, next } of backups.values())
        Object.assign(rows, { byId, next, version: rows.version + 1, indexes: new Indexes() })
      throw error
    } finally {
      this.transaction = undefined
    }
  }

  close() {
    this.keeper?.close()
  }

  private write<T extends Row | undefined>(tenant: string, table: string, id: number, row: T): T {
    const rows = this.writable(tenant, table)
    rows.version++
    if (row) this.put(rows, row)
    else {
      rows.indexes.change(rows.byId.get(id), undefined)
      rows.byId.delete(id)
    }
    const backup = this.transaction?.get(`${tenant}/${table}`)
    if (backup) backup.touched.add(id)
    else this.keeper?.save([{ tenant, table, id, row }])
    return row
  }

  private put(rows: Rows, row: Row) {
    rows.indexes.change(rows.byId.get(row.id), row)
    rows.byId.set(row.id, row)
    rows.next = Math.max(rows.next, row.id + 1)
  }

  private open(tenant: string, table: string): Rows {
    const key = `${tenant}/${table}`
    const rows = this.tables.get(key) ?? {
      byId: new Map<number, Row>(),
      next: 1,
      version: 0,
      indexes: new Indexes(),
      shared: false,
    }
    this.tables.set(key, rows)
    return rows
  }

  private writable(tenant: string, table: string): Rows {
    const rows = this.open(tenant, table)
    const key = `${tenant}/${table}`
    const unsaved = this.transaction && !this.transaction.has(key)
    if (unsaved) {
      this.transaction?.set(key, { rows, byId: rows.byId, next: rows.next, touched: new Set() })
    }
    if (unsaved || rows.shared) {
      rows.byId = new Map(rows.byId)
      rows.shared = false
    }
    return rows
  }
}
