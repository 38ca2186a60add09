import { toMoment } from './dates'
import { Refusal } from './refusal'
import type { Rows, Schema } from './schema'
import { COMMON, type Row, type Store } from './store'
import { same, toId } from './values'

type Fields = Record<string, unknown>

/** Rows by the value of one field. */
type Index = Map<string, Row[]>

/** The rows that one call works on: those of its tenant and the common ones. */
export class Records implements Rows {
  private readonly indexes = new Map<string, Index>()

  constructor(
    private readonly store: Store,
    readonly schema: Schema,
    readonly tenant: string,
    readonly now: Date,
    /** The user who writes. */
    private readonly author?: number,
    /** The entity of new rows that name none. */
    readonly entity?: number,
  ) {}

  /** The same rows, with another entity for new ones. */
  forEntity(entity: number | undefined): Records {
    return new Records(this.store, this.schema, this.tenant, this.now, this.author, entity)
  }

  all(table: string): Row[] {
    return this.store.all(this.place(table), table)
  }

  /** The rows whose fields have these values. */
  where(table: string, fields: Fields): Row[] {
    const asked = Object.entries(fields)
    return this.all(table).filter((row) => asked.every(([name, value]) => same(row[name], value)))
  }

  /** The rows that hold an id in a field; quick when asked for many ids. */
  holding(table: string, field: string, id: unknown): Row[] {
    const key = `${table} ${field}`
    let index = this.indexes.get(key)
    if (!index) {
      index = new Map()
      for (const row of this.all(table)) {
        for (const value of [row[field]].flat()) {
          const rows = index.get(String(value))
          if (rows) rows.push(row)
          else index.set(String(value), [row])
        }
      }
      this.indexes.set(key, index)
    }
    return index.get(String(id)) ?? []
  }

  get(table: string, id: unknown): Row | undefined {
    const number = toId(id)
    return number === undefined ? undefined : this.store.get(this.place(table), table, number)
  }

  need(table: string, id: unknown): Row {
    const row = this.get(table, id)
    if (!row) throw new Refusal(404, 'There is no such record')
    return row
  }

  insert(table: string, fields: Fields): Row {
    this.indexes.clear()
    const moment = toMoment(this.now)
    return this.store.insert(this.place(table), table, {
      active: true,
      entity_id: this.entity ?? null,
      created_by: this.author ?? null,
      updated_by: this.author ?? null,
      inserted_at: moment,
      updated_at: moment,
      ...fields,
    })
  }

  update(table: string, id: unknown, fields: Fields): Row {
    const row = this.need(table, id)
    this.indexes.clear()
    const changed = { updated_by: this.author ?? row.updated_by, updated_at: toMoment(this.now) }
    // No spread, for the reason that the store gives.
    return this.store.update(
      this.place(table),
      table,
      Object.assign({}, row, changed, fields, { id: row.id }),
    )
  }

  /** Removes a row with the rows that belong to it. */
  remove(table: string, id: unknown) {
    const row = this.need(table, id)
    for (const [part, owner] of this.schema.find(table).parts) {
      for (const child of this.where(part, { [owner]: row.id })) this.remove(part, child.id)
    }
    this.indexes.clear()
    this.store.remove(this.place(table), table, row.id)
  }

  private place(table: string): string {
    return this.schema.find(table).common ? COMMON : this.tenant
  }
}
