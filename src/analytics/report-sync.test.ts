/*
 * Checks that `syncReportRows` posts the rows exactly as they were read, with the date still as
 * text.
 */
import { expect, test, vi } from 'vitest'
import { answerRequests } from '../../test/client'
import { syncReportRows } from './report-sync'

test('passes report rows on as received', async () => {
  const rows = [{ tkt_id: 'T-9', raised_date: '2026-12-25T00:00:00' }]
  const post = vi.fn()
  answerRequests(async (config) => {
    if (config.method === 'post') post(JSON.parse(config.data))
    return {
      data: JSON.stringify({ data: rows, count: [] }),
      status: 200,
      statusText: '',
      headers: {},
      config,
    }
  })
  syncReportRows('Tickets', 9)
  // `syncReportRows` returns before its requests are done, so there is nothing to await but the
  // captured body.
  await expect.poll(() => post.mock.lastCall?.[0]).toMatchObject({ dataset: rows })
})
