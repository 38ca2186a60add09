import { Indexes } from './indexes'
import type { Row } from './table'

/** Tables that all tenants share are kept under this name. */
export const COMMON = 'admin'

/** What now stands at a place; nothing when the row is gone. */
interface Change {
  tenant: string
  table: string
  id: number
  row: Row | undefined
}

/** What keeps rows beyond the life of the process. */
export interface Keeper {
  load(take: (tenant: string, table: string, row: Row) => void): void
  save(changes: Change[]): void
  close(): void
}

interface Rows {
  byId: Map<number, Row>
  next: number
  /** Another number after every write. */
  version: number
  indexes: Indexes
  /** The map also belongs to another store, so the first write copies it. */
  shared: boolean
}

interface Backup {
  rows: Rows
  byId: Map<number, Row>
  next: number
  touched: Set<number>
}

/** All rows of all tenants in memory, written through to a keeper when there is one. */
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

  /** Every row with its place. */
  get rows(): Change[] {
    return [...this.tables].flatMap(([key, { byId }]) => {
      const [tenant, table] = key.split('/') as [string, string]
      return [...byId.values()].map((row) => ({ tenant, table, id: row.id, row }))
    })
  }

  /** Takes over all rows of another store; nothing is copied before one of the two writes. */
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

  /** The rows that hold a value in a field, alone or in a list. */
  holding(tenant: string, table: string, field: string, value: unknown): Row[] {
    const rows = this.tables.get(`${tenant}/${table}`)
    return rows ? rows.indexes.find(rows.byId, field, value) : []
  }

  /** Few rows, among them all whose fields have these values. */
  narrow(tenant: string, table: string, asked: [field: string, value: unknown][]): Row[] {
    const rows = this.tables.get(`${tenant}/${table}`)
    return rows ? rows.indexes.narrow(rows.byId, asked) : []
  }

  /** A result that is worked out again only after one of its tables has changed. */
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
    // A spread with a new field behind it gives each row a shape of its own, and reading many rows becomes slow.
    return this.write(tenant, table, id, Object.assign({ id }, fields, { id }))
  }

  update(tenant: string, table: string, row: Row): Row {
    return this.write(tenant, table, row.id, row)
  }

  remove(tenant: string, table: string, id: number) {
    this.write(tenant, table, id, undefined)
  }

  /** All writes of the action, or none when it throws. */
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
