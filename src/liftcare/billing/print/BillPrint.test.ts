import { expect, test, vi } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'

test('prints a bill with its number from the list of bills, or without a number', async () => {
  // The test environment cannot draw.
  const pen = { fillRect: () => {} } as unknown as CanvasRenderingContext2D
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:,')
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
