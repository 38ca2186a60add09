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

/** It has an id once it is stored. */
export interface WrittenRow extends Texts {
  id: Id | null
}

type Found = Texts & { id: Id }

interface RowTable<Row, Body> {
  table: string
  wrapper: string
  bodyOf(row: Row, rows: readonly Row[]): Body
  /** The list in which the record of a body stands. */
  listOf(body: Body): string
  /** What there is to do once a new row has its id; it belongs to the row, and is tried again with it. */
  follow?(row: Row, body: Body): Promise<unknown>
  /** Rows that are not handed over any more stay stored as they are. */
  leavesRemoved?: boolean
  /** One row is written after the other, where nothing but their ids keeps them in order. */
  inOrder?: boolean
}

/** Equal for texts that mean the same to their reader. */
export const textsOf = ({ name, description }: Partial<Texts>) => fingerprint({ name, description })

/**
 * Stores rows, and inactivates those that have been taken out since. After a failure the next save writes only what is
 * missing or has been changed, and creates nothing twice although an answer was lost.
 */
export function rowWriter<Row extends WrittenRow, Body extends Partial<Texts>>(
  service: RowService,
  { table, wrapper, bodyOf, listOf, follow, leavesRemoved, inOrder }: RowTable<Row, Body>,
) {
  /** All rows there have been, each with what is stored of it. */
  const known = new Map<Row, string>()
  const lost = lostResponses<Row, Body>()
  /** New rows whose `follow` is still to be done. */
  const unfollowed = new Set<Row>()

  function keep(row: Row, id: Id, body: Body) {
    if (!row.id && follow) unfollowed.add(row)
    row.id = id
    known.set(row, fingerprint(body))
  }

  /** The records in the lists to which some bodies belong. */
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
      // What follows a missing row would take its place.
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

  /** Has the next save write every row, changed or not. */
  const forgetWrites = () => known.forEach((_, row) => known.set(row, ''))

  return { save, forgetWrites }
}
