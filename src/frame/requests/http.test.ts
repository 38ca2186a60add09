/*
 * Runs the shared axios clients without a network: a stub adapter answers each request with a
 * fixed text, while the real interceptors and response transforms do their work around it. The
 * stub also records the final config, from which the tests on timeouts and addresses read what
 * would have been sent. Tests that depend on the open page change the browser's path.
 */
import { AxiosError, type AxiosAdapter } from 'axios'
import { afterEach, expect, test, vi } from 'vitest'
import { wasRejected } from '@/kit/requests/rejections'
import { saveFailure } from '@/kit/requests/save-failure'
import { $api, $http, $papi, $tenant, asReceived, pageClient } from './http'

const clients = { $api, $http, $papi, $tenant }

/** Responds to every request with this text. */
const answering = (text: string, status = 200) =>
  vi.fn<AxiosAdapter>(async (config) => {
    // The body stays raw text, because parsing it is the task of the client's `transformResponse`,
    // which runs after the adapter.
    const response = { data: text, status, statusText: '', headers: {}, config }
    if (status < 300) return response
    // Axios leaves the check of the status to the adapter, so the stub has to throw for a refusal
    // itself.
    throw new AxiosError('Refused', undefined, config, undefined, response)
  })

const open = (page: string) => history.replaceState(null, '', page)
afterEach(() => open('/'))

test.each(Object.entries(clients))('%s rejects responses that are not JSON', async (_, client) => {
  const ask = (text: string, status?: number) =>
    client.post('branch', {}, { adapter: answering(text, status) })
  expect((await ask('{"data":[]}')).data).toEqual({ data: [] })
  // Axios does not try to parse an empty body, so it passes although it is not valid JSON.
  expect((await ask('')).data).toBe('')
  await expect(ask('<html>Maintenance</html>')).rejects.toThrow()
  await expect(ask('OK')).rejects.toThrow()
  await expect(ask('<html>Bad gateway</html>', 502)).rejects.toMatchObject({ response: { status: 502 } })
})

test('a response with the status 0 is a rejection, unless it contains what was saved', async () => {
  const send = (answer: object, config = {}, method: 'post' | 'get' = 'post') =>
    $tenant.request({ url: 'region', method, adapter: answering(JSON.stringify(answer)), ...config })
  const error: unknown = await send({ status: 0, message: 'Region is reserved' }).catch((reason) => reason)
  expect(wasRejected(error)).toBe(true)
  expect(saveFailure(error)).toBe('Not saved. Region is reserved')
  // The text "0" counts like the number, and an empty list or null does not count as saved
  // content.
  for (const answer of [
    { status: '0', data: [] },
    { status: 0, data: null },
  ])
    await expect(send(answer)).rejects.toThrow('The server gave no reason.')
  // `false` becomes "false" rather than "0" when compared as text. The next two have status 0 but
  // bring a filled list or an id, which shows that something was saved.
  for (const answer of [
    { status: false },
    { status: 0, data: [{ id: 1 }] },
    { status: 0, id: 7 },
    { status: 1 },
  ])
    await expect(send(answer)).resolves.toMatchObject({ data: answer })
  await expect(send({ status: 0 }, {}, 'get')).resolves.toBeTruthy()
  await expect(send({ status: 0 }, { savesNothing: true })).resolves.toBeTruthy()
})

test('days lose the time that the server may add, but moments keep theirs', async () => {
  const read = async (data: unknown, config?: object) =>
    (await $tenant.get('tkt', { adapter: answering(JSON.stringify({ data })), ...config })).data.data
  const midnight = '2026-12-25T00:00:00'
  // Only a whole value that is a day at midnight may be shortened: `notes` merely contains one,
  // and `excepted_close_date` is exempt by its name. Entries of `dates` are checked under their
  // index, so they are shortened too.
  const ticket = {
    raised_date: midnight,
    excepted_close_date: midnight,
    created_at: '2026-12-25T09:30:00',
    notes: `Closed since ${midnight}`,
    visits: [{ day: midnight, dates: [midnight, null] }],
  }
  expect(await read([ticket])).toEqual([
    { ...ticket, raised_date: '2026-12-25', visits: [{ day: '2026-12-25', dates: ['2026-12-25', null] }] },
  ])
  // The time of the server
  expect(await read(midnight)).toBe(midnight)
  // `asReceived` replaces the client's whole list of transforms, so the text is still parsed but
  // the days stay as sent.
  expect(await read([ticket], asReceived)).toEqual([ticket])
})

test('requests time out, but large ones have more time', async () => {
  const timeOf = async (body: unknown, timeout?: number) => {
    const adapter = answering('{}')
    await $api.post('employee', body, { adapter, timeout })
    return adapter.mock.calls[0]![0].timeout!
  }
  const usual = await timeOf({ name: 'Asha' })
  expect(usual).toBeGreaterThan(0)
  // Each record takes 38 characters as JSON, so the body has about 39,000, above the limit of
  // 20,000, and gets ten minutes instead of one.
  expect(
    await timeOf({ employee: Array(1000).fill({ name: 'Asha', email: 'asha@acme.co' }) }),
  ).toBeGreaterThan(usual)
  // As JSON a form would look tiny, so it is recognised by its type.
  expect(await timeOf(new FormData())).toBeGreaterThan(usual)
  expect(await timeOf({}, 5)).toBe(5)
})

test('pageClient keeps the service of its page, and $tenant always uses the tenant API', async () => {
  const addressOf = async (client: typeof $http) => {
    const adapter = answering('{}')
    await client.get('clients', { adapter })
    return new URL(adapter.mock.calls[0]![0].url!).pathname
  }
  open('/lead_edit/4')
  // The path is read here, once, so the change to "/region" below does not affect this client.
  const leads = pageClient()
  open('/region')
  expect(await addressOf(leads)).toBe('/api/clients')
  expect(await addressOf($http)).toBe('/tapi/clients')
  open('/kpi_additions')
  expect(await addressOf($http)).toBe('/clients')
  expect(await addressOf($tenant)).toBe('/tapi/clients')
})
