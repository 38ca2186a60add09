/*
 * Runs the HSN code and tax rate screens against a test backend, and checks both the stored rows
 * and the requests that were sent. Several tests interrupt a save or change data from a second
 * session, to show that a later save neither duplicates a code nor overwrites the ticks of others.
 * One test mounts the HSN code form directly, to check what it reports to the page that opened it.
 */
import { expect, it } from 'vitest'
import { session } from '@/frame/session/session'
import { dropChanges } from '@/kit/forms/leaving'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import HSCodeAddEdit from './HSCodeAddEdit.vue'

it('saves an HSN code with all its taxes, and completes a partial save with the next one', async () => {
  const client = await openClient('/hs_code_landing')
  await client.click('Add HSN code')
  await client.at('/hs_code_landing/add_edit?hs_code_id=&typ_of_status=Add')
  await client.fill('HS Code', '853710')
  await client.choose('Item Category', 'Electrical')
  // Ticking a whole column skips indirect taxes, so one of these has to be ticked by its own box.
  await client.click('Include in PO (Select All)')
  await client.click('Include in PO, GST 12%')
  // Only the request for the taxes fails. The code itself is stored by then, which leaves the
  // partial save that the next submit has to complete.
  client.fail('POST', 'tapi/hsn_tax_dtl_multiple_insert')
  await client.click('Submit')
  await client.see('The HS Code is saved, but its taxes are not.')
  expect(client.path).toContain('/add_edit')

  // A changed field shows that the second submit also updates the stored code, and does not only
  // send the missing taxes.
  await client.fill('Description', 'Boards')
  await client.click('Submit')
  await client.at('/hs_code_landing')
  const codes = client.backend.rows('hs_code').filter(({ name }) => name === '853710')
  expect(codes).toMatchObject([{ description: 'Boards', item_category_id: 1, purchase_tax_id: null }])
  // All five taxes get a row, including those without a tick.
  const stored = client.backend.rows('hsn_tax').filter((row) => row.hs_code_id === codes[0]!.id)
  expect(stored.map((row) => [row.tax_id, row.is_included_in_po, row.to_be_added_in_cogs])).toEqual([
    [1, false, false],
    [2, true, false],
    [3, true, false],
    [4, true, false],
    [5, false, false],
  ])
  // The new description must therefore have arrived by another request than a second POST, which
  // would have added the code twice.
  expect(client.sent('POST', 'tapi/hs_code')).toHaveLength(1)
})

it('continues with a code after a lost response, and rejects one that already exists', async () => {
  const client = await openClient('/hs_code_landing/add_edit')
  await client.choose('Item Category', 'Cabin')
  // The spaces around the code must not hide that it already exists.
  await client.fill('HS Code', ' 853650 ')
  await client.click('Submit')
  await client.see('HS Code Already Exist')
  await client.click('OK')
  expect(await client.valueOf('HS Code')).toBe('')

  await client.fill('HS Code', '940540')
  // The connection breaks at this request, so the form gets no answer that tells it the id of the
  // new code.
  client.cutOff('POST', 'tapi/hs_code')
  await client.click('Submit')
  await client.see('cannot be reached')
  client.reconnect()
  // The retry must carry on with the code from the first attempt. It may neither add a second row
  // nor reject the code as one that already exists.
  await client.click('Submit')
  await client.at('/hs_code_landing')
  expect(client.backend.rows('hs_code').filter(({ name }) => name === '940540')).toHaveLength(1)
})

it('keeps the taxes that someone else has ticked in the meantime', async () => {
  const backend = createBackend()
  const { id } = backend.row('hs_code', { name: '853650' })
  const client = await openClient(`/hs_code_landing/add_edit?hs_code_id=${id}&typ_of_status=Edit`, {
    backend,
  })
  // The form must have loaded its taxes before the colleague changes them. Otherwise it would
  // simply load the new ticks, and the test would prove nothing.
  await client.see('Customs duty')
  // A second session on the same backend, independent of the open page.
  const colleague = await signIn('Administrator', 'acme', backend)
  const hsn_tax = [1, 2, 3, 4, 5].map((tax_id) => ({
    hs_code_id: id,
    tax_id,
    is_included_in_po: tax_id === 3,
    to_be_added_in_cogs: false,
  }))
  await colleague('POST', '/tapi/hsn_tax_dtl_multiple_insert', { hsn_tax, hs_code_id: id })
  await client.fill('Description', 'All switches')
  await client.click('Update')
  await client.see('HS Code saved')
  expect(backend.rows('hs_code').find((code) => code.id === id)).toMatchObject({
    description: 'All switches',
  })
  // The user changed only the description, yet the taxes are sent as well. They must be the
  // colleague's rows, with tax 3 ticked, and not those that the page loaded at first.
  expect(client.sent('POST', 'tapi/hsn_tax_dtl_multiple_insert')[0]!.body).toEqual(
    expect.objectContaining({ hsn_tax }),
  )
})

it('shows a code read-only', async () => {
  const client = await openClient('/hs_code_landing')
  await (await client.beside('853650')).click('View')
  await client.see('View HS Code')
  await client.see('Customs duty')
  expect(client.offers('Submit')).toBe(false)
  expect(client.offers('Include in PO, GST 18%')).toBe(false)
  expect(client.sent('GET', 'tapi/validate_tenant_Master')).toEqual([])
  await client.click('Back')
  await client.at('/hs_code_landing')
})

it('adds a code next to a pick list, regardless of the id in the address', async () => {
  const client = await openClient('/show_list')
  const heard: unknown[] = []
  const onCloseDialogModal = (result: unknown) => heard.push(result)
  // The id belongs to the surrounding page. In 'Add' mode the form must ignore it and create a new
  // code instead of changing code 1.
  await client.show('/one', HSCodeAddEdit, { Props_typ_of_status: 'Add', id: '1', onCloseDialogModal })
  await client.see('Add HS Code')
  await client.fill('HS Code', '732690')
  await client.choose('Item Category', 'Mechanical')
  await client.click('Submit')
  await expect.poll(() => heard).toHaveLength(1)
  const { id, name } = client.backend.rows('hs_code').at(-1)!
  // Spreading the results also checks their number: exactly one, with the id of the new row.
  expect([name, ...heard]).toEqual(['732690', { saved_Id: id, mstr_name: 'HSCode' }])
})

it('adds and edits tax rates, each with a unique name', async () => {
  const client = await openClient('/tax_rate')
  await client.click('Add tax rate')
  // Differs from the existing name only in case, so the check for duplicates must ignore case.
  await client.fill('Tax Name', 'gst 12%')
  await client.choose('Tax Agency', 'Central')
  await client.choose('Type', 'Direct')
  await client.choose('On Sales', 'Yes')
  // A comma is not accepted as decimal separator. This fault is reported first, and the duplicate
  // name only once the rate is valid.
  await client.fill('Sales Rate (%)', '1,5')
  await client.click('Submit')
  await client.see('Enter a number')
  await client.fill('Sales Rate (%)', '0.25')
  await client.click('Submit')
  await client.see('Tax Rate Already Exist')
  await client.click('OK')
  await client.fill('Tax Name', 'Levy')
  await client.click('Submit')
  await client.at('/tax_rate')
  // The rate is typed as text but stored as a number, and the untouched 'Reported' flag is stored
  // as its blank value 0.
  const stored = {
    tax_name: 'Levy',
    tax_rate_type: 'Direct',
    sales_flag: 1,
    sales_rate: 0.25,
    report_avbl: 0,
  }
  expect(client.backend.rows('tax_rate').at(-1)).toMatchObject(stored)

  await (await client.beside('Levy')).click('Edit')
  await expect.poll(() => client.valueOf('Tax Name')).toBe('Levy')
  await client.fill('GST State', 'Goa')
  await client.click('Update')
  await client.at('/tax_rate')
  expect(client.backend.rows('tax_rate').at(-1)).toMatchObject({ ...stored, gst_state: 'Goa' })
  // The new tax rate is expected to have id 6, so this path depends on the number of tax rates in
  // the sample data.
  const { tax_rate } = client.sent('PUT', 'tapi/tax_rate/6')[0]!.body as { tax_rate: object }
  // The type can only be chosen for a new tax, so the edit form does not send it. The stored
  // 'Direct' stays, as the row above shows.
  expect(tax_rate).not.toHaveProperty('tax_rate_type')
  expect(tax_rate).toHaveProperty('updated_by', session.text('USER_ID'))

  await (await client.beside('Levy')).click('View')
  await client.see('View Tax Rate')
  expect(client.offers('Update')).toBe(false)
  dropChanges()
})

it('adds a tax rate if the tenant has no tax agencies', async () => {
  const client = await openClient('/login', { as: null, tenant: 'orchid' })
  await client.fill('E-mail', 'nisha@orchid.co')
  await client.fill('Password', 'nisha-works')
  await client.click('Sign in')
  await client.at('/show_list')
  await client.goTo('/tax_rate')
  await client.click('Add tax rate')
  await client.fill('Tax Name', 'GST 5%')
  await client.choose('Type', 'Indirect')
  // No tax agency was chosen. The field is normally required, but not if its list is empty.
  await client.click('Submit')
  await client.at('/tax_rate')
  await client.see('GST 5%')
})

it('applies a tax rate that is typed, and no longer applies one that is removed', async () => {
  const backend = createBackend()
  const { tax_agency_id } = backend.rows('tax_rate')[0]!
  // Starts with a purchase rate that applies and no sales rate, the reverse of what the edit
  // should leave.
  const { id } = backend.insert('tax_rate', {
    tax_agency_id,
    tax_name: 'Cess',
    purchase_rate: 2,
    purchase_flag: 1,
    active: true,
  })
  const client = await openClient(`/tax_rate/edit/${id}`, { backend })
  await expect.poll(() => client.valueOf('Purchase Rate (%)')).toBe('2')
  await client.fill('Sales Rate (%)', '1.5')
  // Typing in a rate also sets its flag: '1.5' turns the sales flag to 1, and an empty purchase
  // rate turns its flag to 0. As both differ from the loaded flags, the new values are sent
  // instead of the loaded ones.
  await client.fill('Purchase Rate (%)', '')
  await client.click('Update')
  await expect.poll(() => client.sent('PUT', `tapi/tax_rate/${id}`)).toHaveLength(1)
  expect(client.sent('PUT', `tapi/tax_rate/${id}`)[0]!.body).toMatchObject({
    tax_rate: { sales_rate: 1.5, sales_flag: 1, purchase_flag: 0 },
  })
})
