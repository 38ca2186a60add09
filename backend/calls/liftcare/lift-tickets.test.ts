/*
 * Tests the dates and the order of ticket lists through whole requests against a new backend for
 * each test. The clock is frozen at a moment when UTC and the company are on different days, so a
 * day taken in the wrong time zone shows up.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBackend } from '../../backend'
import { toDay } from '../../engine/dates'
import { signIn } from '../../testing'

/** Ten in the evening in UTC, which is half past three the next morning at the company. */
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-09T22:00:00Z') }))
// Gives back the real clock, so that the frozen one doesn't reach beyond a test.
afterEach(() => void vi.useRealTimers())

interface Listed {
  ticket_id: number
  assigned_date: string
  request_id: string
}

test('dates assignments in the time zone of the company', async () => {
  const backend = createBackend()
  const call = await signIn('Technician', 'acme', backend)
  const { id } = backend.row('users', { email: 'imran@acme.co' })
  const tickets = (await call('GET', `/tapi/get_tickets_count/${id}`)).body.data as Listed[]
  // The day in UTC would be 2026-03-09. Other assignments may have other days, so one match is
  // enough.
  expect(new Set(tickets.map(({ assigned_date }) => assigned_date))).toContain('2026-03-10')
})

test("lists a visit that was planned for later among today's tickets once it is reassigned", async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  // Needs a planned visit after the frozen day in the initial data; without one, the test fails
  // here.
  const { id, ticket_code } = backend
    .rows('ticket_detail')
    .find(({ auto_assign, ticket_date }) => auto_assign && String(ticket_date) > '2026-03-10')!
  await call('PUT', `/tapi/reassign_tkt_detail/${id}`, {
    reassign_tkt_detail: { status: 'Open', auto_assign: false, ticket_raised_time: '03:30' },
  })
  // The period ends today, so the visit can't be listed under its planned date. It appears only
  // because reassigning it moves the date.
  const period = `from_date=2026-02-08&to_date=${toDay(new Date())}`
  const answer = await call('GET', `/tapi/get_tickets_landing_tbl_otdata?${period}`)
  expect((answer.body.data as Listed[]).map(({ request_id }) => request_id)).toContain(ticket_code)
})

test('lists the scheduled visits that are due next first', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  // The id is left out so that the three copies don't share it.
  const { id: _, ...visit } = backend.row('ticket_detail', { auto_assign: true })
  // Inserted out of order, so that the order of insertion can't pass for sorting. The code repeats
  // the date, which makes the order readable from `request_id`.
  for (const ticket_date of ['2099-01-02', '2099-01-03', '2099-01-01'])
    backend.insert('ticket_detail', { ...visit, ticket_date, ticket_code: ticket_date })
  const answer = await call('GET', '/tapi/get_scheduledtkts_data?page=1&pageSize=50&is_off_set=true')
  const codes = (answer.body.data as Listed[]).map(({ request_id }) => request_id)
  // Only the end is compared, as visits from the initial data may come first.
  expect(codes.slice(-3)).toEqual(['2099-01-01', '2099-01-02', '2099-01-03'])
})
