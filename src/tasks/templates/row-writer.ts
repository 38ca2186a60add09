import { essence } from '@/kit/forms/unsaved'
import { wasRefused } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { reasonOf } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { textsOf, type CopiedRow, type Texts } from './copy-rows'
import type { TenantService } from './tenant-service'

type Found = Texts & { id: Id }

interface RowTable<Row, Body> {
  table: string
  wrapper: string
  bodyOf(row: Row, rows: readonly Row[]): Body
  /** The list in which the record of a body stands. */
  listOf(body: Body): string
  /** Follows each creation. */
  created?(body: Body): Promise<unknown>
}

/** More are not named one by one. */
const MOST_NAMES = 3

/** Says which rows were not stored, in words for the user. */
export class MissingRows extends Error {
  constructor(rows: readonly Texts[], reason: string) {
    const names = rows.slice(0, MOST_NAMES).map(({ name }) => name || 'a row without a name')
    const others = rows.length - names.length
    super(`Not saved: ${names.join(', ')}${others ? ` and ${others} more` : ''}. ${reason}`)
  }

  static of(failed: readonly { item: Texts; error: unknown }[]) {
    const error = failed[0]?.error
    logFailure('Copy of a checklist', error)
    return new MissingRows(
      failed.map(({ item }) => item),
      reasonOf(error),
    )
  }
}

/**
 * Stores rows, and inactivates those that have been taken out since. After a failure the next save writes only what is
 * missing or has been changed, and creates nothing twice although an answer was lost.
 */
export function rowWriter<Row extends CopiedRow, Body extends Texts>(
  service: TenantService,
  { table, wrapper, bodyOf, listOf, created }: RowTable<Row, Body>,
) {
  /** All rows there have been, each with what is stored of it. */
  const known = new Map<Row, string>()
  /** Rows that may be stored although nobody said so, as they were sent. */
  const unsure = new Map<Row, Body>()

  function keep(row: Row, id: Id, body: Body) {
    row.id = id
    known.set(row, essence(body))
    unsure.delete(row)
  }

  async function findUnsure() {
    const addresses = [...new Set([...unsure.values()].map(listOf))]
    const lists = await Promise.all(addresses.map((address) => service.list<Found>(address)))
    const isTaken = ({ id }: Found) => [...known.keys()].some((row) => sameId(row.id, id))
    for (const [row, sent] of unsure) {
      const found = lists[addresses.indexOf(listOf(sent))]?.find(
        (record) => textsOf(record) === textsOf(sent) && !isTaken(record),
      )
      if (found) keep(row, found.id, sent)
      else unsure.delete(row)
    }
  }

  async function write(row: Row, body: Body) {
    if (row.id) {
      await service.put(path`${table}/${row.id}`, { [wrapper]: body })
      return keep(row, row.id, body)
    }
    unsure.set(row, body)
    try {
      keep(row, await service.create(table, { [wrapper]: body }), body)
    } catch (error) {
      if (wasRefused(error)) unsure.delete(row)
      throw error
    }
    await created?.(body)
  }

  async function takeOut(row: Row) {
    if (row.id) await service.put(path`${table}/${row.id}/inactivate`)
    known.delete(row)
  }

  async function save(rows: readonly Row[]) {
    await findUnsure()
    const gone = [...known.keys()].filter((row) => !rows.includes(row))
    const open = rows.filter((row) => known.get(row) !== essence(bodyOf(row, rows)))
    for (const row of open) known.set(row, '')
    const { failed } = await sendAll([...open, ...gone], (row) =>
      gone.includes(row) ? takeOut(row) : write(row, bodyOf(row, rows)),
    )
    if (failed.length) throw MissingRows.of(failed)
  }

  /** Has the next save write every row, changed or not. */
  const forgetWrites = () => known.forEach((_, row) => known.set(row, ''))

  return { save, forgetWrites }
}
