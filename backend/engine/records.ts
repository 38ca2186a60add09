import { findTable } from '../tables'
import { toMoment } from './dates'
import { Refusal } from './refusal'
import { COMMON, type Row, type Store } from './store'
import { same, toId } from './values'

type Fields = Record<string, unknown>

/** The rows that one call works on: those of its tenant and the common ones. */
export class Records {
  constructor(
    private readonly store: Store,
    readonly tenant: string,
    readonly now: Date,
    /** The user who writes. */
    private readonly author?: number,
    /** The entity of new rows that name none. */
    private readonly entity?: number,
  ) {}

  all(table: string): Row[] {
    return this.store.all(this.place(table), table)
  }

  /** The rows whose fields have these values. */
  where(table: string, fields: Fields): Row[] {
    const asked = Object.entries(fields)
    return this.all(table).filter((row) => asked.every(([name, value]) => same(row[name], value)))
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
    return this.store.update(this.place(table), table, {
      ...row,
      updated_by: this.author ?? row.updated_by,
      updated_at: toMoment(this.now),
      ...fields,
      id: row.id,
    })
  }

  /** Removes a row with the rows that belong to it. */
  remove(table: string, id: unknown) {
    const row = this.need(table, id)
    for (const [part, owner] of findTable(table)?.parts ?? []) {
      for (const child of this.where(part, { [owner]: row.id })) this.remove(part, child.id)
    }
    this.store.remove(this.place(table), table, row.id)
  }

  private place(table: string): string {
    return findTable(table)?.common ? COMMON : this.tenant
  }
}
