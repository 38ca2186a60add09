/*
 * Takes each master of names through its life on one test back end: a record is looked for, added,
 * listed, renamed and inactivated. The masters run one after another through `useMaster`, whose
 * `newest` reads the last row of the table again at each call, so it shows the latest state of the
 * record just added.
 */
import { expect, it } from 'vitest'
import type { MasterDefinition } from '@/masters/engine/definition'
import { keptValues } from '@/masters/engine/form-values'
import { given } from '@/masters/engine/given'
import { openClient } from '../../../test/client'
import { contractTypeMasters } from './contract-types'
import { customerMasters } from './customers'
import { liftClassMasters } from './lift-classes'
import { partMasters } from './parts'
import { paymentMasters } from './payments'

const masters = [
  ...partMasters,
  ...liftClassMasters,
  ...customerMasters,
  ...contractTypeMasters,
  ...paymentMasters,
]

/** Tables whose new records keep the blanks that were typed around their name. */
const KEEPS_BLANKS = new Set([
  'doordrive_make_mstr',
  'machgear_make_mstr',
  'caroprtr_make_mstr',
  'payment_type_mstr',
  'call_function_type',
])

it('every master of names is listed, looked up, added to and changed as the back end has it', async () => {
  const { backend } = await openClient('/show_list')
  for (const master of masters) await useMaster(master, (table) => backend.rows(table).at(-1)!)
})

async function useMaster(
  { title, table, client, list, add, edit }: MasterDefinition,
  newest: (table: string) => Record<string, unknown>,
) {
  // The first field of the add form is taken to be the name.
  const key = add!.fields[0]!.key
  const read = async (address: string) => (await client.get(address)).data.data
  const names = async (active: boolean) =>
    (await read(list(active, given())))
      // Some lists answer both, and their rows tell which they are.
      .filter((row: Record<string, unknown>) => (row.active ?? active) === active)
      .map((row: Record<string, unknown>) => row[key])
  // The name has a space at each end, which shows whether the master trims it.
  const typed = keptValues(add!.fields, { [key]: ` New ${title} ` })
  const added = KEEPS_BLANKS.has(table) ? typed[key] : `New ${title}`

  const taken = add!.check?.(typed, given())
  if (taken) expect(await read(taken), title).toEqual([])
  await client.post(table, { [table]: add!.record(typed, given()) })
  expect(newest(table), title).toMatchObject({ [key]: added, active: true, entity_id: 1 })
  expect(await names(true), title).toContain(added)
  // The question that found nothing before now has to find the new row, and no other.
  if (taken) expect(await read(taken), title).toHaveLength(1)

  const id = String(newest(table).id)
  const known = given({ id, loaded: await read(`${table}/${id}`) })
  const own = edit!.check?.(typed, known)
  if (own) {
    // The name is still the record's own, so its own row may be found and does not count.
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
  // This must be the whole list, so the test needs tables without other inactive records.
  expect(await names(false), title).toEqual([`Other ${title}`])
}
