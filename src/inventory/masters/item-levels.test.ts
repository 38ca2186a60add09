/*
 * Drives the forms of the item levels, and the one for units, through a test client with its own
 * backend. Each test opens a client, fills in forms as a user would, and then checks what the page
 * shows, which requests were sent or which rows the backend holds. Session values are stored after
 * the client is opened and before the page that depends on them is visited.
 */
import { expect, it } from 'vitest'
import { session } from '@/frame/session/session'
import { dropChanges } from '@/kit/forms/leaving'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'
import { ItemCategoryAddEdit, SectionsAddEdit } from './item-levels'
import { UOMAddEdit } from './uom'

/**
 * Builds the query expected from `namesakes`. The id is a string because values in a query are
 * strings.
 */
const question = (table: string, name: string, status: string, id: string) => ({
  name,
  table_name: table,
  column_name: 'name',
  add_edit: status,
  mstr_id: id,
})

it('adds a record with a code built from its name, and lets it keep this name when it is edited', async () => {
  const client = await openClient('/section_landing')
  await client.click('Add section')
  await client.at('/section_landing/add_edit?section_id=&typ_of_status=Add')
  await client.choose('Select Division', 'Doors')
  await client.fill('Name', ' Door sills ')
  // The code drops the outer spaces, uses capitals and joins the words with an underscore.
  expect(await client.valueOf('Code')).toBe('DOOR_SILLS')
  await client.click('Submit')
  await client.at('/section_landing')
  await client.see('Door sills')
  const sent = { division_item_id: 1, name: ' Door sills ', code: 'DOOR_SILLS', description: '' }
  // The name is sent with its spaces as typed. Only the code and the question about namesakes use
  // a trimmed form.
  expect(client.sent('POST', 'tapi/selection')[0]!.body).toMatchObject({
    selection: { ...sent, created_by: session.text('USER_ID') },
  })
  // Sections are posted to `selection`, but the backend keeps them in `spare_parts_master`. The
  // new one is the last row.
  const { id } = client.backend.rows('spare_parts_master').at(-1)!

  await (await client.beside('Door sills')).click('Edit')
  await client.at(`/section_landing/add_edit?section_id=${id}&typ_of_status=Edit`)
  // Waits until the record is loaded, because the next steps depend on its stored name and code.
  await expect.poll(() => client.valueOf('Code')).toBe('DOOR_SILLS')
  await client.fill('Name', 'Door steps')
  expect(await client.valueOf('Code'), 'a code made from the name follows it').toBe('DOOR_STEPS')
  // DS differs from DOOR_STEPS, the code that the current name would give, so the form now treats
  // it as the record's own.
  await client.fill('Code', 'DS')
  await client.fill('Name', 'Door sills')
  expect(await client.valueOf('Code'), 'any other code stays').toBe('DS')
  await client.click('Update')
  await client.at('/section_landing')
  expect(client.backend.rows('spare_parts_master').at(-1)).toMatchObject({ code: 'DS', active: true })
  // There is one question for each submission. The edit sends the record's own id, so that it is
  // not counted as its own namesake.
  expect(
    client.sent('GET', 'tapi/validate_tenant_Master').map(({ query }) => Object.fromEntries(query)),
  ).toEqual([
    question('selection', 'door sills', 'Add', '0'),
    question('selection', 'door sills', 'Edit', String(id)),
  ])
})

it('rejects a name that another record has, ignoring case and surrounding spaces', async () => {
  const client = await openClient('/show_list', { backend: withOtherForms(createBackend()) })
  // Each typed name differs from an existing one only in case or outer spaces, such as " doors"
  // and "Doors".
  for (const [page, label, typed, said] of [
    ['/division_landing/add_edit', 'Name', ' doors', 'Division Already Exist'],
    ['/item_category_landing/add_edit', 'Name', 'CABIN', 'Item Category Already Exist'],
    ['/item_type_landing/add_edit?item_type_id=0', 'Type', 'package ', 'Item Type Already Exist'],
    ['/item_class_landing/add_edit', 'Classification Type', 'critical', 'Item Classification Already Exist'],
  ] as const) {
    await client.goTo(page)
    // The section is a required field of categories, so the form needs it before the name can be
    // checked.
    if (page.startsWith('/item_category')) await client.choose('Select Section', 'Cabin lamps')
    await client.fill(label, typed)
    await client.click('Submit')
    await client.see(said)
    await client.click('OK')
    // Closing the message empties the rejected name, and the code made from it goes too.
    expect([await client.valueOf(label), await client.valueOf('Code')]).toEqual(['', ''])
    // Discards what is left in the form, such as the chosen section, before the next page is
    // opened.
    dropChanges()
  }
  // CABIN was not added as a fourth category.
  expect(client.backend.rows('item_category')).toHaveLength(3)
})

it('saves a record only once if the response was lost', async () => {
  const client = await openClient('/item_class_landing/add_edit')
  await client.fill('Classification Type', 'Bulky')
  client.cutOff('POST', 'tapi/item_classification')
  await client.click('Submit')
  await client.see('cannot be reached')
  client.reconnect()
  // Changing the description between the attempts shows that the second one updates the saved
  // record and does not merely find it.
  await client.fill('Description', 'Takes a pallet')
  await client.click('Submit')
  await client.at('/item_class_landing')
  // Collects every row with this name, so a duplicate would make the list too long and fail the
  // comparison.
  const stored = client.backend.rows('item_classification').filter(({ name }) => name === 'Bulky')
  expect(stored).toMatchObject([{ description: 'Takes a pallet' }])
})

it('shows a record read-only if the user lacks the permission to edit it', async () => {
  const client = await openClient('/show_list')
  // Grants the landing page of divisions and no right to add or edit.
  session.store({
    SCREEN_RIGHT_DATASET: JSON.stringify([{ screen_code: 'SCRN_DIVISION_ITEM', landing: true }]),
  })
  await client.goTo('/division_landing')
  await client.see('Doors')
  expect(['Add division', 'Edit Doors', 'Inactivate Doors'].filter((name) => client.offers(name))).toEqual([])
  await client.goTo('/division_landing/add_edit?division_id=1&typ_of_status=Edit')
  // The record must be there first, or the missing button could just mean that the form is still
  // loading.
  await expect.poll(() => client.valueOf('Name')).toBe('Doors')
  expect([client.offers('Update'), client.offers('Cancel')]).toEqual([false, true])
})

it('requires item types to start with a number if the tenant numbers them', async () => {
  const client = await openClient('/show_list')
  session.store({ IS_QZV_FLAG_GLOBAL: 'QZV' })
  await client.goTo('/item_type_landing/add_edit')
  await client.fill('Type', 'Heavy')
  await client.click('Submit')
  await client.see('Number must be valid')
  await client.fill('Type', '12 kg')
  await client.click('Submit')
  // Polls because the row appears only after the request has been answered.
  await expect.poll(() => client.backend.rows('item_type').at(-1)?.name).toBe('12 kg')
})

it('adds a record next to a pick list, with the choice of its host filled in', async () => {
  const client = await openClient('/show_list')
  const heard: unknown[] = []
  const onCloseDialogModal = (result: unknown) => heard.push(result)

  await client.show('/one', SectionsAddEdit, {
    Props_typ_of_status: 'Add',
    Props_division_id: '2',
    onCloseDialogModal,
  })
  await client.see('Add Section')
  await expect.poll(() => client.text()).toContain('Cabin')
  await client.fill('Name', 'Handrails')
  await client.click('Submit')
  await expect.poll(() => heard).toHaveLength(1)
  const { id, spare_group_name } = client.backend.rows('spare_parts_master').at(-1)!
  // The host passed the string "2", and the id of the division is stored as a number.
  expect(spare_group_name).toBe(2)

  await client.show('/two', ItemCategoryAddEdit, {
    Props_typ_of_status: 'Add',
    Props_section_id: 3,
    onCloseDialogModal,
  })
  await client.see('Cabin lamps')
  // Cancelling also reports to the host, with an empty id, which is the second of the three
  // results below.
  await client.click('Cancel')

  await client.show('/three', UOMAddEdit, { Props_typ_of_status: 'Add', onCloseDialogModal })
  await client.fill('Name', 'crate')
  await client.click('Submit')
  await expect.poll(() => heard).toHaveLength(3)
  const unit = client.backend.rows('uom').at(-1)!
  // Unlike the names of the levels, the name of a unit is stored in capitals.
  expect(unit).toMatchObject({ name: 'CRATE', entity_id: null })
  expect(heard).toEqual([
    { saved_Id: id, mstr_name: 'Section' },
    { saved_Id: '', mstr_name: 'ItemCategory' },
    { saved_Id: unit.id, mstr_name: 'UOM' },
  ])
})
