import { expect, it, vi } from 'vitest'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import EmployeeRouteChange from './EmployeeRouteChange.vue'

it('ends the old assignment once, although the move itself fails at first', async () => {
  const client = await openClient('/employee_mstr/view/4')
  const closeDialog = vi.fn()
  const dialog = mount(EmployeeRouteChange, () => ({ onCloseDialog: closeDialog }))
  await dialog.choose('Employee Name', 'Imran')
  await dialog.see('Employee id E004')
  await dialog.click('Change Route')
  await dialog.click('Submit')
  await dialog.see('Branch is required')
  expect(client.sent('POST', 'tapi/employee_record')).toHaveLength(0)

  await dialog.choose('Branch', 'Delhi')
  await dialog.choose('Route', 'Select All')
  await dialog.choose('Reporting To', 'Arjun Mehta')
  await dialog.fill('Effective From', '05-01-2099')
  client.fail('PUT', 'tapi/route_update_employees/4')
  await dialog.click('Submit')
  await client.see('could not be moved')
  expect(closeDialog).not.toHaveBeenCalled()

  await dialog.click('Submit')
  await client.see('Employee Record Added successfully')
  expect(closeDialog).toHaveBeenCalledOnce()
  expect(client.backend.rows('employee_record')).toEqual([
    expect.objectContaining({ emp_id: 4, branch_id: 2, reporting_to: 2, effective_to: '2099-01-05' }),
  ])
  expect(client.backend.rows('employee').find(({ id }) => id === 4)).toMatchObject({
    branch_id: 1,
    reporting_to: 8,
    appraisers: 2,
    appraiser1: 8,
    appraiser2: 2,
    reviewer: 1,
    effectivefrom: '2099-01-05',
  })
}, 20_000)
