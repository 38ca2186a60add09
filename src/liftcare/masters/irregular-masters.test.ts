/*
 * Drives the master pages through a test client and compares what the user sees with the rows and
 * requests in its backend. The tests cover what differs from one master to another: the wording of
 * refusals, whether a record may keep its own name, tables shared by several lists, and the export
 * and saving of taxes. Each test opens its own client, so rows added or inactivated in one do not
 * matter to the next. Pages load and save asynchronously, so a step that depends on an earlier one
 * first waits for its result with `see`, `at` or a poll.
 */
import { expect, it, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { $api } from '@/frame/requests/http'
import { dropChanges } from '@/kit/forms/leaving'
import { readFirstSheet } from '@/kit/values/sheets'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'

it('reports a name that is already used, with the message of each form, and saves nothing', async () => {
  const client = await openClient('/show_list', { backend: withOtherForms(createBackend()) })
  // The messages also show which forms trim the name: ' northstar ' is quoted with its spaces, but
  // ' goods ' without them, because only the lift type sets `trimmed` for its add form.
  const cases: [page: string, label: string, typed: string, save: string, said: string][] = [
    ['/motor_make_mstr/add', 'Make', 'Satpura', 'add', 'Name is exists!'],
    ['/lift_make_mstr/add', 'Lift Make', ' northstar ', 'add', "' northstar ' already exists!"],
    ['/lift_type_mstr/add', 'Lift Type', ' goods ', 'add', "'goods' already exists!"],
    ['/customer_grade/add', 'Customer Grade', 'a', 'add', "Customer Grade 'a' already exists"],
    ['/customer_designation/add', 'Customer Designation', 'Owner', 'Add', "'Owner' already exists"],
    // Banks and deductions share one table of names.
    ['/bank_mstradd', 'Bank name', 'Penalty', 'add', "'Penalty' already exists!"],
    ['/machineRoomPosition/add', 'Machine Room Position', 'Top', 'Add', 'Position Already Exist'],
  ]
  for (const [page, label, typed, save, said] of cases) {
    await client.goTo(page)
    await client.fill(label, typed)
    await client.click(save)
    await client.see(said)
    // A form that saves leaves for its list, so the unchanged path shows that the refusal kept the
    // form open.
    expect(client.path).toBe(page)
    dropChanges()
  }
  // These names are checked as part of the path.
  for (const [page, name, save] of [
    ['/callFunctionType/add', 'Call Function Type', 'Add'],
    ['/customer_grade/add', 'Customer Grade', 'add'],
  ] as const) {
    await client.goTo(page)
    // Spaces alone would leave the last segment of the address blank, so the form has to refuse
    // them itself before it asks the server.
    await client.fill(name, '  ')
    await client.click(save)
    await client.see(`${name} is required`)
    dropChanges()
  }
  // Neither table may have grown through the refused names above.
  expect(client.backend.rows('motor_make_mstr')).toHaveLength(3)
  expect(client.backend.rows('customer_designation')).toHaveLength(3)
})

it.each([
  ['a notice', '/motor_make_mstr/add', 'Make', 'Satpura', 'Name is exists!', 'OK'],
  ['a popup', '/deduction_add', 'Deduction', 'Tax at source', 'already exists!', 'ok'],
])(
  'selects the refused name after %s, so that typing replaces it',
  async (_, page, label, name, said, ok) => {
    const client = await openClient(page)
    await client.fill(label, name)
    await client.click('add')
    await client.see(said)
    await client.click(ok)
    // Returns the selected part of the focused input. While the focus is still on an element
    // without a value, the result is undefined and the poll below tries again.
    const selected = () => {
      const { value, selectionStart, selectionEnd } = document.activeElement as HTMLInputElement
      return value?.slice(selectionStart!, selectionEnd!)
    }
    await expect.poll(selected).toBe(name)
  },
)

it('lets a record keep its own name, except for a grade', async () => {
  const client = await openClient('/motor_make_mstr/edit/3')
  // Waits for the record to load; otherwise the click on 'update' could meet an empty form.
  await expect.poll(() => client.valueOf('Make')).toBe('Satpura')
  await client.click('update')
  await client.at('/motor_make_mstr')

  await client.goTo('/customer_grade/edit/1')
  await expect.poll(() => client.valueOf('Customer Grade')).toBe('A')
  await client.click('update')
  await client.see("Customer Grade 'A' already exists")
  // No PUT was sent, so the refusal came from the check of the name and not from an attempt to
  // save.
  expect(client.sent('PUT', 'tapi/customer_grade/1')).toEqual([])
})

it('shows only banks in their list, and moves an inactivated one to the other tab', async () => {
  const client = await openClient('/bank_mstr')
  await client.see('Coastal Bank')
  // 'Penalty' is in the same table as the banks but is a deduction. Looking for it makes sense
  // only after 'Coastal Bank' has appeared, since an unloaded list would not show it either.
  expect(client.reads('Penalty')).toBe(false)

  await (await client.beside('Coastal Bank')).click('Inactivate')
  // The button in the row and the one in the question have the same name, so each is found by the
  // text beside it.
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('Inactivated successfully')
  await client.missAfterwards('Coastal Bank')
  await client.click('ok')
  await client.click('Inactive')
  await client.see('Coastal Bank')
})

it('activates a spare category unless its own group has an active one with the same name', async () => {
  const client = await openClient('/welcome')
  const lamps = { spare_parts_name: 'Cabin lamps', entity_id: 1, active: false }
  // Takes the groups by position, so the test relies on doors being the first and cabin the second
  // of exactly two or more stored groups.
  const [doors, cabin] = client.backend.rows('spare_group_master').map(({ id }) => id)
  client.backend.insert('spare_parts_master', { ...lamps, spare_group_name: cabin, code: 'Same' })
  // Both new records are inactive and have the same name; only the group differs. 'Same' is
  // refused because the cabin group has an active 'Cabin lamps', while 'Other' can be activated
  // because the doors group has none.
  client.backend.insert('spare_parts_master', { ...lamps, spare_group_name: doors, code: 'Other' })
  await client.goTo('/spare_parts_master')
  await client.click('Inactive')
  for (const [code, said] of [
    ['Same', 'There is already an active spare category with this name'],
    ['Other', 'Activated successfully'],
  ] as const) {
    await (await client.beside(code)).click('Activate')
    await (await client.beside('Do you want to activate')).click('Activate')
    await client.see(said)
  }
})

it('exports all taxes of the open tab, whatever the user has searched for', async () => {
  // Catches the workbook as a blob when the page asks for a download address, so that its rows can
  // be read below.
  const made = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:taxes')
  const client = await openClient('/tax_mstr')
  await client.see('GST 12%')
  await client.fill('Search', '18%')
  // The search must have narrowed the list before the export starts, or the test would prove
  // nothing.
  await client.missAfterwards('GST 12%')
  await client.click('Export')
  await expect.poll(() => made).toHaveBeenCalledOnce()
  const { rows } = await readFirstSheet(made.mock.calls[0]![0] as Blob)
  // The page shows only the match for '18%' at this point, yet the workbook also has 'GST 12%'.
  expect(rows.map(({ cells }) => cells.tax)).toEqual(['GST 12%', 'GST 18%'])
  made.mockRestore()
})

it('saves a tax as a number and shows it with its categories', async () => {
  const client = await openClient('/tax_mstr/add')
  await client.fill('Tax', 'Luxury')
  // Made up only of digits and points, but not a number, so the form must refuse it when saving.
  await client.fill('Tax Percentage', '2.8.1')
  await client.click('Add')
  await client.see('Tax Percentage must be a number')
  await client.fill('Tax Percentage', '28.5')
  await client.click('Add')
  await client.at('/tax_mstr')
  // `taxper` must be the number 28.5; the string '28.5' would not match.
  expect(client.backend.rows('tax_mstr').at(-1)).toMatchObject({ name: 'Luxury', taxper: 28.5 })

  await client.goTo('/tax_category_mstr/add')
  await client.fill('Tax Category', 'Cabins')
  await client.choose('Tax Percentage', '28.5')
  await client.click('Add')
  await client.at('/tax_category_mstr')
  await (await client.beside('Cabins')).see('28.5')

  const { id } = client.backend.rows('tax_mstr').at(-1)!
  // Inactivates the tax by a direct request while the category still refers to it, so that the
  // edit form meets a choice that is no longer offered.
  await $api.put(`tax_mstr/${id}/inactivate`, {})
  await (await client.beside('Cabins')).click('Edit')
  await client.see('No longer in use')
  await client.click('Update')
  await client.at('/tax_category_mstr')
  // In a category, `taxper` holds the id of the tax and not its percentage. Saving must keep this
  // id although the tax is inactive.
  expect(client.backend.rows('tax_category_mstr').at(-1)).toMatchObject({ taxcat: 'Cabins', taxper: id })
})
