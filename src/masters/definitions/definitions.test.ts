/*
 * Tests the master definitions at three levels. The first test takes them through a whole life
 * against the test backend: check, add, change, inactivate and upload. The second needs no
 * requests and compares the exact check addresses and request bodies that the forms build. The
 * last one works through the department page itself.
 */
import { expect, it } from 'vitest'
import { session } from '@/frame/session/session'
import { afterThisTest } from '../../../test/cleanup'
import { openClient } from '../../../test/client'
import type { Field, MasterDefinition, StoredRecord } from '@/frame/masters/definition'
import { keptValues } from '@/frame/masters/form-values'
import { given } from '@/frame/masters/given'
import { category } from './category'
import { competency } from './competency'
import { designation } from './designation'
import { businessFunction } from './function'
import { organisationMasters } from './organisation-masters'
import { region } from './region'
import { skillsGroup } from './skills-group'
import { uom } from './uom'

// The second case removes the address from an upload, to reach the branch that posts uploaded rows
// as ordinary records.
it.each<[string, MasterDefinition[]]>([
  ['every master', Object.values(organisationMasters)],
  ['a master whose upload has no address', [{ ...uom, upload: { ...uom.upload!, address: undefined } }]],
])('%s can be checked, added, changed, uploaded and listed', async (_, masters) => {
  // One backend serves all masters of a case, so their rows pile up in it. The newest row is
  // therefore looked up again at each call instead of being kept.
  const { backend } = await openClient('/show_list')
  for (const master of masters) await useMaster(master, () => backend.rows(master.table).at(-1)!)
})

/**
 * Runs one master through its life. The steps build on each other: the id of the added record is
 * used for the change and the inactivation, and the changed name is what the lists are searched
 * for.
 */
async function useMaster(master: MasterDefinition, newest: () => Record<string, unknown>) {
  const { title, table, client, list, add, edit, upload } = master
  const wrapper = master.wrapper ?? table
  const read = async (address: string) => (await client.get(address)).data.data
  const listed = async (active: boolean) =>
    (await read(list(active, given()))).map(({ name }: StoredRecord) => name)

  const values = filled(add!.fields, `New ${title}`)
  const question = add!.check?.(values, given())
  // Asked before and after the save. An empty answer alone would also come from a check that finds
  // nothing at all; the single match afterwards shows that it works.
  if (question) expect(await read(question), title).toEqual([])
  await client.post(table, { [wrapper]: add!.record(values, given()) })
  expect(newest(), title).toMatchObject({ ...values, active: true, entity_id: 1 })
  if (question) expect(await read(question), title).toHaveLength(1)

  const id = String(newest().id)
  const known = given({ id, loaded: await read(`${table}/${id}`) })
  // The values are still those just saved, so this asks whether a record counts as its own
  // duplicate. A check may return nothing, and then there is no request to make.
  const own = edit!.check?.(values, known)
  // The check for designations also finds the record itself.
  if (own) expect(await read(own), title).toHaveLength(table === 'designation' ? 1 : 0)
  // A different name from the added one, so the assertions below cannot pass on the old value.
  const changed = filled(edit!.fields, `Other ${title}`)
  await client.put(`${table}/${id}`, { [wrapper]: edit!.record(changed, known) })
  expect(newest(), title).toMatchObject({ ...changed, active: true, entity_id: 1 })

  await client.put(`${table}/${id}/inactivate`, {})
  expect(await listed(true), title).not.toContain(`Other ${title}`)
  expect(await listed(false), title).toContain(`Other ${title}`)

  if (!upload) return
  // An upload address takes a list of rows under the wrapper key; without one, a single record
  // goes to the table as from the add form.
  if (upload.address) await client.post(upload.address, { [wrapper]: [{ name: 'Uploaded', entity: '1' }] })
  else await client.post(table, { [wrapper]: add!.record({ name: 'Uploaded' }, given()) })
  expect(await listed(true), title).toContain('Uploaded')
}

/**
 * Fills fields by kind. For a category and the text "New Categories" it gives subdivision_id 1 and
 * that name; a kind not listed here keeps the field's blank value.
 */
const filled = (fields: Field[], text: string) =>
  Object.fromEntries(
    fields.map(({ key, kind, blank }) => [key, { text, pick: 1, picks: [1] }[kind as string] ?? blank]),
  )

/**
 * The spaces, the capital and the slash show what each definition does to a name: "%20a%2Fb%20"
 * was lowercased but not trimmed, "A%2Fb" was trimmed but kept its case.
 */
const name = ' A/b '

// Both pairs hold the add form's result first and the edit form's second. The order of the address
// parts matters: region ends in id and entity (7/3), competency in entity and id (3/7).
it.each<[master: MasterDefinition, lookUps: [string, string], records: [object, object]]>([
  [
    region,
    ['validate_region/%20a%2Fb%20/3', 'validate_region/%20A%2Fb%20/7/3'],
    [{ name, entity: '3' }, { name }],
  ],
  [
    uom,
    ['validate_uom?uom=%20a%2Fb%20&entity_id=3', 'validate_uom_edit?uom=%20a%2Fb%20&id=7&entity_id=3'],
    [{ name, entity: '3' }, { name }],
  ],
  [
    designation,
    ['validate_designation/a%2Fb/3', 'validate_designation/a%2Fb/3'],
    [{ name: 'A/b', entity: '3' }, { name: 'A/b' }],
  ],
  [
    category,
    ['validate_category/%20a%2Fb%20/3', 'validate_category/%20a%2Fb%20/3'],
    [
      { name, subdivision_id: 1, created_by: '12', entity: '3' },
      { name, subdivision_id: 1 },
    ],
  ],
  [
    businessFunction,
    ['validate_function/%20a%2Fb%20/3', 'validate_function_edit/%20A%2Fb%20/3/7'],
    [
      { name, entity: '3', created_by_id: '12' },
      { name, updated_by_id: '12' },
    ],
  ],
  [
    competency,
    ['validate_competencies/%20a%2Fb%20/3', 'validate_competencies_edit/A%2Fb/3/7'],
    [
      { name, entity: '3', created_by_id: '12' },
      { name, updated_by_id: '12' },
    ],
  ],
  [
    skillsGroup,
    ['validate_skills_group/%20a%2Fb%20/3', 'validate_skills_group_edit/A%2Fb/3/7'],
    [
      { name, entity: '3', created_by_id: '12' },
      { name, type_of_process: 'Skills', updated_by_id: '12' },
    ],
  ],
])(
  '$title checks names and saves records with the right addresses and fields',
  ({ add, edit }, lookUps, records) => {
    // Stored before the contexts are made, as the 3 and the 12 expected in addresses and records
    // come from here.
    session.store({ ENTITY_ID: '3', USER_ID: '12' })
    afterThisTest(session.empty)
    // The loaded name differs from the typed one, so a check that depends on a changed name has
    // something to ask.
    const known = [given(), given({ id: '7', loaded: { name: 'Former' } })]
    const forms = [add!, edit!].map((form) => ({
      form,
      values: keptValues(form.fields, filled(form.fields, name)),
    }))
    expect(forms.map(({ form, values }, index) => form.check!(values, known[index]!))).toEqual(lookUps)
    expect(forms.map(({ form, values }, index) => form.record(values, known[index]!))).toEqual(records)
  },
)

// The expected number is counted from the backend's employees before the click, so the test still
// holds when the sample data changes.
it('says how many employees to move before a department is inactivated', async () => {
  const client = await openClient('/department')
  const { id } = client.backend.row('department', { name: 'Accounts' })
  const people = client.backend.rows('employee').filter(({ department_id }) => department_id === id)
  await (await client.beside('Accounts')).click('Inactivate')
  await client.see(`Employees to move to another department first: ${people.length}.`)
})
