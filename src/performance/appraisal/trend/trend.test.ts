/*
 * Opens the trend page on a backend without proposals and checks that the KPI filter offers
 * Attendance with its code in front.
 */
import { test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'

test('offers KPIs with their code if the server sends no plain name', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/appraisal_trend', { backend })
  const { kpi_code } = backend.row('tbl_kpi_additions', { kpi_name: 'Attendance' })
  await client.choose('KPI', `${String(kpi_code)} - Attendance`)
})
