import { fingerprint } from '../forms/unsaved'
import { sameId, type Id } from '../values/ids'
import { lostResponses } from './lost-responses'
import { foundOrNone } from './rejections'
import { notSaved } from './partly-saved'
import { path } from './path'
import { sendAll } from './send-all'
import type { RowService } from './row-service'

export interface Texts {
  name: string | null
  description: string | null
}

/** A row to save. It has an id once it has been saved. */
export interface WrittenRow extends Texts {
  id: Id | null
}

type Found = Texts & { id: Id }

interface RowTable<Row, Body> {
  table: string
  wrapper: string
  bodyOf(row: Row, rows: readonly Row[]): Body
  /** Returns the address of the list that contains the record. */
  listOf(body: Body): string
  /** Runs once a new row has its id. If it fails, the next save tries it again. */
  follow?(row: Row, body: Body): Promise<unknown>
  /** Whether rows that are no longer passed to `save` stay as they are. By default they are inactivated. */
  leavesRemoved?: boolean
  /** Whether to write the rows one by one, because only their ids keep them in order. */
  inOrder?: boolean
}

/** Returns the same text for names and descriptions that mean the same to the user. */
export const textsOf = ({ name, description }: Partial<Texts>) => fingerprint({ name, description })

/**
 * Saves rows, and inactivates those that have been removed. After a failure, the next save only writes what
 * is missing or has changed. It creates nothing twice, even if a response was lost.
 */
export function rowWriter<Row extends WrittenRow, Body extends Partial<Texts>>(
  service: RowService,
  { table, wrapper, bodyOf, listOf, follow, leavesRemoved, inOrder }: RowTable<Row, Body>,
) {
  /** All rows so far, each with what is saved of it. */
  const known = new Map<Row, string>()
  const lost = lostResponses<Row, Body>()
  /** New rows for which `follow` still has to run. */
  const unfollowed = new Set<Row>()

  function keep(row: Row, id: Id, body: Body) {
    if (!row.id && follow) unfollowed.add(row)
    row.id = id
    known.set(row, fingerprint(body))
  }

  /** Returns the records of the lists to which these bodies belong. */
  async function readLists(sent: readonly Body[]) {
    const read = async (list: string) =>
      (await foundOrNone(service.list<Found>(list))).map((record) => ({ list, record }))
    return (await Promise.all([...new Set(sent.map(listOf))].map(read))).flat()
  }

  async function findLost() {
    const isTaken = ({ id }: Found) => [...known.keys()].some((row) => sameId(row.id, id))
    const stored = await lost.find(
      readLists,
      ({ list, record }, sent) =>
        list === listOf(sent) && textsOf(record) === textsOf(sent) && !isTaken(record),
    )
    for (const { item, sent, found } of stored) keep(item, found.record.id, sent)
  }

  async function store(row: Row, body: Body) {
    known.set(row, '')
    if (row.id) {
      await service.put(path`${table}/${row.id}`, { [wrapper]: body })
      return keep(row, row.id, body)
    }
    keep(row, await lost.expect(row, body, service.create(table, { [wrapper]: body })), body)
  }

  async function write(row: Row, body: Body) {
    if (known.get(row) !== fingerprint(body)) await store(row, body)
    if (!unfollowed.has(row)) return
    await follow!(row, body)
    unfollowed.delete(row)
  }

  async function takeOut(row: Row) {
    if (row.id) await service.put(path`${table}/${row.id}/inactivate`)
    known.delete(row)
  }

  async function save(rows: readonly Row[]) {
    await findLost()
    const gone = leavesRemoved ? [] : [...known.keys()].filter((row) => !rows.includes(row))
    const open = rows.filter(
      (row) => unfollowed.has(row) || known.get(row) !== fingerprint(bodyOf(row, rows)),
    )
    let obstacle: unknown
    async function send(row: Row) {
      // If a row is missing, the next one would take its place.
      if (inOrder && obstacle) throw obstacle
      try {
        await (gone.includes(row) ? takeOut(row) : write(row, bodyOf(row, rows)))
      } catch (error) {
        obstacle = error
        throw error
      }
    }
    const { failed } = await sendAll([...open, ...gone], send, { atOnce: inOrder ? 1 : undefined })
    if (failed.length) throw notSaved(failed, ({ name }) => name)
  }

  /** Makes the next save write every row, even if it has not changed. */
  const forgetWrites = () => known.forEach((_, row) => known.set(row, ''))

  return { save, forgetWrites }
}
