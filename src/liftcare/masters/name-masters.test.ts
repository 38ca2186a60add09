/*
 * Exercises the master definitions of five groups through their own functions, without opening
 * their forms. The first test takes each master through a full cycle against one backend: look the
 * name up, add, list, edit and inactivate. The second only builds records and compares them field
 * by field for selected tables. Both take their masters from one flat list, so a master added to
 * one of the groups joins the cycle by itself.
 */
import { expect, it } from 'vitest'
import { session } from '@/frame/session/session'
import type { MasterDefinition } from '@/frame/masters/definition'
import { keptValues } from '@/frame/masters/form-values'
import { given } from '@/frame/masters/given'
import { recordReader } from '@/frame/masters/read-record'
import { afterThisTest } from '../../../test/cleanup'
import { openClient } from '../../../test/client'
import { contractTypeMasters } from './contract-types'
import { customerMasters } from './customers'
import { liftClassMasters } from './lift-classes'
import { partMasters } from './parts'
import { paymentMasters } from './payments'

/**
 * If two groups used the same key, the later spread would replace the earlier master and it would
 * go untested.
 */
const masters = Object.values({
  ...partMasters,
  ...liftClassMasters,
  ...customerMasters,
  ...contractTypeMasters,
  ...paymentMasters,
})

/** Tables that keep spaces around the name of a new record. */
const KEEPS_BLANKS = new Set([
  'doordrive_make_mstr',
  'machgear_make_mstr',
  'caroprtr_make_mstr',
  'payment_type_mstr',
  'call_function_type',
])

// The masters run one after another, so the last row of a table is the one the current master has
// just added.
it('lists, checks, adds and changes the records of every name master', async () => {
  const { backend } = await openClient('/show_list')
  for (const master of masters) await useMaster(master, (table) => backend.rows(table).at(-1)!)
})

async function useMaster(master: MasterDefinition, newest: (table: string) => Record<string, unknown>) {
  const { title, table, client, list, add, edit } = master
  // The key of the first add field serves both as the form key and as the column name in the rows.
  const key = add!.fields[0]!.key
  const read = async (address: string) => (await client.get(address)).data.data
  const names = async (active: boolean) =>
    (await read(list(active, given())))
      // Some lists contain both active and inactive records.
      .filter((row: Record<string, unknown>) => (row.active ?? active) === active)
      .map((row: Record<string, unknown>) => row[key])
  // The blanks at both ends show whether a record trims the name; only the tables in KEEPS_BLANKS
  // may store them.
  const typed = keptValues(add!.fields, { [key]: ` New ${title} ` })
  const added = KEEPS_BLANKS.has(table) ? typed[key] : `New ${title}`

  // The lookup must find nothing before the record is added and exactly one row afterwards.
  // Masters whose check gives no address skip both expectations.
  const taken = add!.check?.(typed, given())
  if (taken) expect(await read(taken), title).toEqual([])
  await client.post(table, { [table]: add!.record(typed, given()) })
  expect(newest(table), title).toMatchObject({ [key]: added, active: true, entity_id: 1 })
  expect(await names(true), title).toContain(added)
  if (taken) expect(await read(taken), title).toHaveLength(1)

  const id = String(newest(table).id)
  const known = given({ id, loaded: await recordReader(master, id).open() })
  // The lookup of an edit may return the edited row itself, so only rows with another id count as
  // a clash.
  const own = edit!.check?.(typed, known)
  if (own) {
    const found: Record<string, unknown>[] = await read(own)
    expect(
      found.filter((row) => String(row.id) !== id),
      title,
    ).toEqual([])
  }
  await client.put(`${table}/${id}`, { [table]: edit!.record({ [key]: `Other ${title}` }, known) })
  expect(newest(table), title).toMatchObject({ [key]: `Other ${title}`, active: true, entity_id: 1 })

  await client.put(`${table}/${id}/inactivate`, {})
  expect(await names(true), title).not.toContain(`Other ${title}`)
  expect(await names(false), title).toEqual([`Other ${title}`])
}

const unused = { createddt: null, deletedt: null, editdt: null, isdel: null }
/**
 * Entity 5 here differs from entity 3 in the session, so the expected records show which one an
 * edit sends: drive_type_mstr sends 5, machine_room_position sends 3.
 */
const loaded = { id: 7, entity: 5, entity_id: 5, ids: 9 }

it.each<[table: string, added: object, changed: object]>([
  ['drive_type_mstr', { active: true, dtype: 'A', entity: 3 }, { active: true, dtype: 'A', entity_id: 5 }],
  [
    'caroprtr_make_mstr',
    { active: true, make: ' A ', mid: null, ...unused, entity: 3 },
    { active: true, make: 'A', entity_id: 5 },
  ],
  [
    'amc_type_mstr',
    { active: true, amc: 'A', ids: null, entity_id: 3 },
    { active: true, amc: 'A', ids: 9, entity_id: 5 },
  ],
  ['machine_room_position', { active: true, name: 'A', entity: 3 }, { name: 'A', entity: 3 }],
  [
    'customer_grade',
    { name: 'A', entity_id: 3, created_by: 12, updated_by: 12 },
    { name: 'A', entity_id: 3, updated_by: 12 },
  ],
  [
    'customer_designation',
    { id: null, name: 'A', entity: 3, created_by: 12 },
    { id: 7, name: 'A', entity: 5, updated_by: 12 },
  ],
  [
    'global_mstr',
    { active: true, transaction_type: 'Highwaylandingtype', name: 'A', entity_id: 3, created_by: 12 },
    { active: true, name: 'A', entity_id: 3 },
  ],
])('sends the entity and the user as numbers for %s', (table, added, changed) => {
  // The session holds text, while the expected records contain the numbers 3 and 12. It is emptied
  // afterwards so that no other test inherits it.
  session.store({ ENTITY_ID: '3', USER_ID: '12' })
  afterThisTest(session.empty)
  const { add, edit } = masters.find((master) => master.table === table)!
  const typed = keptValues(add!.fields, { [add!.fields[0]!.key]: ' A ' })
  expect(add!.record(typed, given())).toEqual(added)
  expect(edit!.record(typed, given({ id: '7', loaded }))).toEqual(changed)
})
