import { expect, it, vi } from 'vitest'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import { $tenant } from '@/frame/requests/http'
import { bulkBody, bulkLine, type BulkLine } from './bulk-lines'
import EmpBulkEdit from './EmpBulkEdit.vue'

it('copies a value into the lines below and leaves all other fields as they were', async () => {
  const { backend, loseResponse } = await openBulk()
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
  await second.click('Copy designation')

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
  const accountOf = (id: number) =>
    backend.row('users', { emp_ref_no: backend.row('employee', { id }).refno }).designation_id
  await expect.poll(() => [9, 10].map(accountOf)).toEqual([supervisor, supervisor])
  const kept = ['branch_id', 'department_id', 'reporting_to', 'reviewer', 'effectivefrom', 'channel']
  for (const field of kept) expect(after.map((row) => row[field])).toEqual(before.map((row) => row[field]))
})

it('clears the sub-department when a new department is chosen or copied', async () => {
  const { backend } = await openBulk()
  const people = () => backend.rows('employee').filter(({ id }) => [4, 9].includes(id))
  for (const { id } of people()) await $tenant.put(`employee/${id}`, { employee: { subdepartment_id: 1 } })
  const dialog = mount(EmpBulkEdit, () => ({ props_selectedData: [{ id: 4 }, { id: 9 }] }))
  await dialog.see('2 . Farah')
  await dialog.choose('Choose Fields Which you want to Edit', 'Department')
  const [first] = [await dialog.beside('1 . ')]
  await first!.choose('Department', 'Management')
  await first!.click('Copy department')
  await dialog.click('Update')
  await dialog.see('Updated Sucessfully')
  expect(people()).toMatchObject([{ subdepartment_id: null }, { subdepartment_id: null }])
})

it('keeps null in untouched fields', () => {
  const read = [{ id: 4, channel: null, sub_channels: null, region: null }] as unknown as BulkLine[]
  const lines = read.map((row) => ({ ...bulkLine(row), channel: [2] }))
  expect(bulkBody(lines, read, '1')).toMatchObject([{ channel: [2], sub_channels: null, region: null }])
})

async function openBulk() {
  const client = await openClient('/employee_mstr/view/4')
  return {
    backend: client.backend,
    loseResponse: () => client.loseResponse('PUT', 'tapi/bulk_update_employees'),
  }
}
