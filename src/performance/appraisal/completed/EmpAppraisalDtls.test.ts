/*
 * Mounts the rating details over a backend with two rated KPIs, narrows the list by a search, and
 * reads the exported sheet back to check that it still has both rows.
 */
import { expect, test, vi } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { mount } from '../../../../test/mount'
import { readFirstSheet } from '@/kit/values/sheets'
import { ALL_ON } from '../rating/raters'
import EmpAppraisalDtls from './EmpAppraisalDtls.vue'

test('exports all ratings, not only those found by a search', async () => {
  const backend = createBackend()
  const period = { emp_id: 4, app_flag: 'Q1', year: '2020-2021' }
  for (const kpi_id of [1, 2]) backend.insert('emp_appraisal_details', { ...period, kpi_id, entity_id: 1 })
  await openClient('/welcome', { backend })
  // Catches the exported file, since the Blob handed to `createObjectURL` is the workbook itself.
  // The search must have hidden "Visits on time" before the export, or the test would prove
  // nothing.
  const made = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:ratings')

  const details = mount(EmpAppraisalDtls, () => ({ ...period, settings: ALL_ON }))
  await details.see('Visits on time')
  await details.fill('Search', 'Breakdowns')
  await details.missAfterwards('Visits on time')
  await details.click('Export to excel')
  await expect.poll(() => made).toHaveBeenCalled()
  const { rows } = await readFirstSheet(made.mock.calls[0]![0] as Blob)
  expect(rows.map(({ cells }) => cells.kpiname)).toEqual(['KPI-1 - Visits on time', 'KPI-2 - Breakdowns'])
  made.mockRestore()
})
