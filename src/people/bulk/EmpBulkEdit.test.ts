/*
 * Tests the bulk edit of employees in its dialog, and the building of its request directly. The
 * dialog tests open a client first, since it provides the backend and the record of writes, and
 * then mount the dialog with the ids of the chosen employees. What was saved is read from the
 * backend rather than from the dialog.
 */
import { expect, it, vi } from 'vitest'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import { $tenant } from '@/frame/requests/http'
import { bulkBody, bulkLine, type BulkLine } from './bulk-lines'
import EmpBulkEdit from './EmpBulkEdit.vue'

it('copies a value into the lines below and leaves all other fields as they were', async () => {
  const { backend, loseResponse } = await openBulk()
  // Kept for the comparison at the end: the first line has to retain its own designation, and the
  // other fields of all three their values.
  const before = backend.rows('employee').filter(({ id }) => [4, 9, 10].includes(id))
  const closeDialog = vi.fn()
  const dialog = mount(EmpBulkEdit, () => ({
    props_selectedData: [{ id: 4 }, { id: 9 }, { id: 10 }],
    onCloseDialog: closeDialog,
  }))
  await dialog.see('2 . Farah')
  await dialog.choose('Choose Fields Which you want to Edit', 'Designation')
  const second = await dialog.beside('2 . Farah')
  await second.choose('Designation', 'Supervisor')
  // Copies downwards from the second line, so the third gets Supervisor and the first does not.
  await second.click('Copy designation')

  // Loses the answer to the first Update. The dialog must stay open and offer Update again, and
  // repeating the request must do no harm.
  loseResponse()
  await dialog.click('Update')
  await expect.poll(() => dialog.offers('Update')).toBe(true)
  expect(closeDialog).not.toHaveBeenCalled()
  await dialog.click('Update')
  await dialog.see('Updated Sucessfully')
  await dialog.click('ok')
  expect(closeDialog).toHaveBeenCalledOnce()

  const supervisor = backend.rows('designation').find(({ name }) => name === 'Supervisor')?.id
  const after = backend.rows('employee').filter(({ id }) => [4, 9, 10].includes(id))
  expect(after.map(({ designation_id }) => designation_id)).toEqual([
    before[0]?.designation_id,
    supervisor,
    supervisor,
  ])
  // Finds the user account through the reference number of the employee.
  const accountOf = (id: number) =>
    backend.row('users', { emp_ref_no: backend.row('employee', { id }).refno }).designation_id
  // The designation has to reach the user accounts as well. It is polled because that may happen
  // after the dialog has reported success.
  await expect.poll(() => [9, 10].map(accountOf)).toEqual([supervisor, supervisor])
  const kept = ['branch_id', 'department_id', 'reporting_to', 'reviewer', 'effectivefrom', 'channel']
  for (const field of kept) expect(after.map((row) => row[field])).toEqual(before.map((row) => row[field]))
})

it('does not save a deleted or half-typed date', async () => {
  const { writes } = await openBulk()
  const dialog = mount(EmpBulkEdit, () => ({ props_selectedData: [{ id: 4 }] }))
  await dialog.choose('Choose Fields Which you want to Edit', 'Effective From')
  // "31/1" is an unfinished date, and the empty text deletes a saved one. Each has its own
  // message, and neither may lead to a request.
  for (const text of ['31/1', '']) {
    await dialog.fill('Effective From', text)
    await dialog.click('Update')
    await dialog.see(text ? 'Please enter valid date' : 'Effective From is required')
  }
  expect(writes()).toEqual([])
})

it('accepts employees who never had a date, but not half a date', async () => {
  const { backend, writes } = await openBulk()
  await $tenant.put('employee/9', { employee: { effectivefrom: null } })
  // Counted after the preparing request, so that only the writes of the dialog are measured.
  const before = writes().length
  const dialog = mount(EmpBulkEdit, () => ({ props_selectedData: [{ id: 4 }, { id: 9 }] }))
  await dialog.choose('Choose Fields Which you want to Edit', 'Effective From')
  const undated = await dialog.beside(String(backend.row('employee', { id: 9 }).name))
  await undated.fill('Effective From', '31/1')
  await dialog.click('Update')
  await dialog.see('Please enter valid date')
  // Empty is accepted here because this employee had no date before. For one with a saved date,
  // the same input is refused.
  await undated.fill('Effective From', '')
  await dialog.click('Update')
  await dialog.see('Updated Sucessfully')
  // Exactly one write: the attempt with half a date has sent nothing.
  expect(writes()).toHaveLength(before + 1)
})

it('clears the sub-department when a new department is chosen or copied', async () => {
  const { backend } = await openBulk()
  const people = () => backend.rows('employee').filter(({ id }) => [4, 9].includes(id))
  // Gives both a sub-department first, as otherwise null at the end would prove nothing.
  for (const { id } of people()) await $tenant.put(`employee/${id}`, { employee: { subdepartment_id: 1 } })
  const dialog = mount(EmpBulkEdit, () => ({ props_selectedData: [{ id: 4 }, { id: 9 }] }))
  await dialog.see('2 . Farah')
  await dialog.choose('Choose Fields Which you want to Edit', 'Department')
  const [first] = [await dialog.beside('1 . ')]
  await first!.choose('Department', 'Management')
  // The second line gets its department by copying, so the two lines test both ways of changing
  // it.
  await first!.click('Copy department')
  await dialog.click('Update')
  await dialog.see('Updated Sucessfully')
  expect(people()).toMatchObject([{ subdepartment_id: null }, { subdepartment_id: null }])
})

it('offers and copies only sub-departments and sub-channels that belong to the person', async () => {
  const { backend } = await openBulk()
  const people = () => backend.rows('employee').filter(({ id }) => [4, 9, 10].includes(id))
  const [sales] = backend
    .rows('department')
    .filter(({ name, entity_id }) => name === 'Sales' && entity_id === 1)
  const [service] = [backend.row('employee', { id: 4 }).department_id]
  const night = backend.insert('subdepartment', { name: 'Night shift', department_id: service, entity_id: 1 })
  backend.insert('subdepartment', { name: 'Export', department_id: sales!.id, entity_id: 1 })
  const [fairs, shops] = ['Fairs', 'Shops'].map(
    (name) => backend.insert('channel', { name, entity_id: 1 }).id,
  )
  const [spring, corner] = [
    backend.insert('sub_channels', { name: 'Spring fair', channel_id: fairs, entity_id: 1 }).id,
    backend.insert('sub_channels', { name: 'Corner shop', channel_id: shops, entity_id: 1 }).id,
  ]
  // Employee 9 is in Sales and the other two are in Service, so a value copied from the first line
  // fits the third but not the second.
  for (const { id } of people())
    await $tenant.put(`employee/${id}`, {
      employee: {
        department_id: id === 9 ? sales!.id : service,
        channel: [fairs, shops],
        sub_channels: [spring, corner],
      },
    })
  const dialog = mount(EmpBulkEdit, () => ({ props_selectedData: [{ id: 4 }, { id: 9 }, { id: 10 }] }))
  await dialog.see('2 . Farah')
  await dialog.choose('Choose Fields Which you want to Edit', 'Sub Department', 'Division')
  await (await dialog.beside('2 . ')).choose('Sub Department', 'Export')
  const first = await dialog.beside('1 . ')
  await first.choose('Sub Department', 'Night shift')
  // Night shift belongs to Service. The second line therefore keeps Export, and only the third
  // takes the copy.
  await first.click('Copy subdepartment')
  // Removes the channel.
  await first.choose('Channel/Division', 'Shops')
  // With Shops gone, Corner shop has no channel left and must go too, in the lines below as well.
  // Spring fair stays because Fairs does.
  await first.click('Copy channel')
  await dialog.click('Update')
  await dialog.see('Updated Sucessfully')
  const export_ = backend.row('subdepartment', { name: 'Export' })
  expect(people().map(({ subdepartment_id }) => subdepartment_id)).toEqual([night.id, export_.id, night.id])
  for (const person of people()) expect(person).toMatchObject({ channel: [fairs], sub_channels: [spring] })
})

it('keeps null in untouched fields', () => {
  // The cast is needed because the type has no null for lists, although saved rows can contain it.
  const read = [{ id: 4, channel: null, sub_channels: null, region: null }] as unknown as BulkLine[]
  const lines = read.map((row) => ({ ...bulkLine(row), channel: [2] }))
  // `sub_channels` passes through `bulkLine` and must still be sent as null, not as an empty list.
  // Only the edited channel may differ from what was read.
  expect(bulkBody(lines, read, '1')).toMatchObject([{ channel: [2], sub_channels: null, region: null }])
})

/**
 * Opens a page only to get a running client; the tests mount the dialog themselves. `writes` is a
 * function so that each call sees the requests made since.
 */
async function openBulk() {
  const client = await openClient('/employee_mstr/view/4')
  return {
    backend: client.backend,
    writes: () => client.writes,
    loseResponse: () => client.loseResponse('PUT', 'tapi/bulk_update_employees'),
  }
}
