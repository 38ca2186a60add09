import { expect, it } from 'vitest'
import { openClient } from '../../../test/client'
import type { Field, MasterDefinition, StoredRecord } from '../engine/definition'
import { given } from '../engine/given'
import { organisationMasters } from '../routes'

it('every master is looked up, added to, changed, uploaded and listed as the back end has it', async () => {
  const { backend } = await openClient('/show_list')
  for (const master of organisationMasters) await useMaster(master, () => backend.rows(master.table).at(-1)!)
}, 20_000)

async function useMaster(master: MasterDefinition, newest: () => Record<string, unknown>) {
  const { title, table, client, list, add, edit, upload } = master
  const wrapper = master.wrapper ?? table
  const read = async (address: string) => (await client.get(address)).data.data
  const listed = async (active: boolean) =>
    (await read(list(active, given()))).map(({ name }: StoredRecord) => name)

  const values = filled(add!.fields, `New ${title}`)
  const question = add!.check?.(values, given())
  if (question) expect(await read(question), title).toEqual([])
  await client.post(table, { [wrapper]: add!.record(values, given()) })
  expect(newest(), title).toMatchObject({ ...values, active: true, entity_id: 1 })
  if (question) expect(await read(question), title).toHaveLength(1)

  const id = String(newest().id)
  const known = given({ id, loaded: await read(`${table}/${id}`) })
  const own = edit!.check?.(values, known)
  // A designation is found under its own name.
  if (own) expect(await read(own), title).toHaveLength(table === 'designation' ? 1 : 0)
  const changed = filled(edit!.fields, `Other ${title}`)
  await client.put(`${table}/${id}`, { [wrapper]: edit!.record(changed, known) })
  expect(newest(), title).toMatchObject({ ...changed, active: true, entity_id: 1 })

  await client.put(`${table}/${id}/inactivate`, {})
  expect(await listed(true), title).not.toContain(`Other ${title}`)
  expect(await listed(false), title).toContain(`Other ${title}`)

  if (!upload) return
  await client.post(upload.address, { [wrapper]: [{ name: 'Uploaded', entity: '1' }] })
  expect(await listed(true), title).toContain('Uploaded')
}

const filled = (fields: Field[], text: string) =>
  Object.fromEntries(
    fields.map(({ key, kind, blank }) => [key, { text, pick: 1, picks: [1] }[kind as string] ?? blank]),
  )
