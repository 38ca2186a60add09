import { toMoment } from './dates'
import { Refusal } from './refusal'
import type { Schema } from './schema'
import { COMMON, type Store } from './store'
import type { Row, Rows } from './table'
import { same, toId } from './values'

type Fields = Record<string, unknown>

/** The rows that a call works with: those of its tenant and those common to all tenants. */
export class Records implements Rows {
  constructor(
    private readonly store: Store,
    readonly schema: Schema,
    readonly tenant: string,
    readonly now: Date,
    /** The id of the user who writes. */
    readonly author?: number,
    /** The entity of new rows that do not name one. */
    readonly entity?: number,
  ) {}

  /** Returns the same rows, with a different entity for new ones. */
  forEntity(entity: number | undefined): Records {
    return new Records(this.store, this.schema, this.tenant, this.now, this.author, entity)
  }

  /** Returns the rows of another tenant. */
  forTenant(tenant: string): Records {
    return new Records(this.store, this.schema, tenant, this.now)
  }

  all(table: string): Row[] {
    return this.store.all(this.place(table), table)
  }

  /** Returns the rows whose fields have these values. */
  where(table: string, fields: Fields): Row[] {
    const asked = Object.entries(fields)
    return this.store
      .narrow(this.place(table), table, asked)
      .filter((row) => asked.every(([name, value]) => same(row[name], value)))
  }

  /** Returns the rows whose field holds this id, alone or in a list. */
  holding(table: string, field: string, id: unknown): Row[] {
    return this.store.holding(this.place(table), table, field, id)
  }

  /** Returns a cached result. It is calculated again only after one of its tables has changed. */
  kept<T>(name: string, tables: string[], work: () => T): T {
    const places = tables.map((table): [string, string] => [this.place(table), table])
    return this.store.kept(`${this.tenant} ${name}`, places, work)
  }

  get(table: string, id: unknown): Row | undefined {
    const number = toId(id)
    return number === undefined ? undefined : this.store.get(this.place(table), table, number)
  }

  need(table: string, id: unknown): Row {
    const row = this.get(table, id)
    if (!row) throw new Refusal(404, 'This record does not exist.')
    return row
  }

  insert(table: string, fields: Fields): Row {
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
    const changed = { updated_by: this.author ?? row.updated_by, updated_at: toMoment(this.now) }
    // No spread, for the reason given in `Store.insert`.
    return this.store.update(
      this.place(table),
      table,
      Object.assign({}, row, changed, fields, { id: row.id }),
    )
  }

  /** Removes a row and the rows that belong to it. */
  remove(table: string, id: unknown) {
    const row = this.need(table, id)
    for (const [part, owner] of this.schema.find(table).parts) {
      for (const child of this.where(part, { [owner]: row.id })) this.remove(part, child.id)
    }
    this.store.remove(this.place(table), table, row.id)
  }

  private place(table: string): string {
    return this.schema.find(table).common ? COMMON : this.tenant
  }
}
