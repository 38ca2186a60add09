import { beforeAll, expect, test, vi } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { withChangedResponse } from '../../../../test/changed-response'
import { openClient } from '../../../../test/client'

// The test environment cannot draw.
beforeAll(() => {
  const pen = { fillRect: () => {} } as unknown as CanvasRenderingContext2D
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:,')
})

test('prints a bill without its salutation and HSN code if the server has none', async () => {
  const backend = withChangedResponse(createBackend(), 'billing_detailsPDF', (answer) => ({
    ...answer,
    lift_data_less: null,
  }))
  const client = await openClient('/billing', { backend })
  for (const status of [403, 404]) client.fail('GET', 'tapi/salutation_data_global', status)
  await client.goTo(`/billingPDF/${backend.row('billing_details', { status: 'approved' }).id}`)
  await client.see('Round Off')
  expect(client.text()).not.toContain('HSN Code')
})

test('prints a bill with its number from the list of bills, or without a number', async () => {
  const backend = createBackend()
  const { id, billing_no } = backend.row('billing_details', { status: 'approved' })
  const handle: typeof backend.handle = async (request) => {
    const answer = await backend.handle(request)
    if (!request.url.includes('billing_detailsPDF')) return answer
    const body = JSON.parse(String(answer.body))
    delete body.data[0].billing_no
    return { ...answer, body: JSON.stringify(body) }
  }
  const client = await openClient(`/billingPDF/${id}`, { backend: { ...backend, handle } })
  await client.see(String(billing_no))
  await client.click('Back')
  client.fail('POST', 'tapi/to_get_all_mstr_custom_route')
  await client.goTo(`/billingPDF/${id}`)
  await client.see('Round Off')
  expect(client.reads('could not be loaded')).toBe(false)
})
