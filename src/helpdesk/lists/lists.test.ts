/*
 * Checks the ticket lists and reports of the helpdesk at two levels. The first tests call
 * functions for periods, searching, overdue tickets and durations with fixed values. The later
 * ones open pages on a simulated backend, act as a user and compare the page with the requests and
 * stored rows. Tickets that a test needs are inserted before its client opens, and replaced
 * browser functions and clocks are put back afterwards.
 */
import { expect, it, test, vi } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { dayjs, today } from '@/kit/values/dates'
import { readFirstSheet } from '@/kit/values/sheets'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import type { ReadTicket } from '../tickets/ticket'
import { isOverdue } from './overdue'
import { durationText } from './report-ticket'
import { raisedMoments, type TicketEvent } from './ticket-history'
import { findTickets } from './ticket-search'
import { recentMonths, ticketWindow } from './ticket-window'

// Today is 19 December 2026 here. Without an unfinished ticket, the period is the current month
// and the two before it. An earliest ticket moves the start to its own date, whether that lies
// before October or after. If it lies in the future, the period starts today and runs to the end
// of that ticket's month.
test.each([
  [null, '2026-10-01', '2026-12-31'],
  ['2026-03-03', '2026-03-03', '2026-12-31'],
  ['2026-12-19', '2026-12-19', '2026-12-31'],
  ['2027-03-03', '2026-12-19', '2027-03-31'],
])(
  'if the earliest unfinished ticket is from %s, first shows the tickets from %s to %s',
  (earliest, from, to) => {
    // The time has no zone, so it is noon local time and the date is the same wherever the test
    // runs.
    expect(ticketWindow(earliest, new Date('2026-12-19T12:00'))).toEqual({ from, to })
  },
)

test('finds tickets by all their texts, and takes special characters literally', () => {
  // The first ticket has no status, which counts as open. The second has a curly apostrophe in its
  // description, while the search below types a straight one.
  const tickets = [
    { tkt_id: 'TKT-1', service: 'Lamp (hall)', assignedto_list: ['Asha', 'Imran'] },
    { tkt_id: 'TKT-2', ticket_status: 'Reopened', raised_by_name: 'Meera', description: 'Ana’s dark room' },
  ] as ReadTicket[]
  const found = (text: string) => findTickets(tickets, text).map(({ tkt_id }) => tkt_id)
  // 'Open' finds the ticket without a status and also 'Reopened', whose letters contain it. The
  // shorter 'ope' only finds 'Reopened', so a missing status needs the whole word. '(h' would be
  // an invalid regular expression if it were not taken literally. 'a,i' matches across the comma
  // between Asha and Imran, and an empty text keeps all tickets.
  expect([
    found('Open'),
    found('ope'),
    found('(h'),
    found('a,i'),
    found('meera'),
    found("ana's dark"),
    found(''),
  ]).toEqual([['TKT-1', 'TKT-2'], ['TKT-2'], ['TKT-1'], ['TKT-1'], ['TKT-2'], ['TKT-2'], ['TKT-1', 'TKT-2']])
})

test('only marks tickets as overdue while someone has to work on them', () => {
  const isLate = (excepted_close_date: string | null, ticket_status: ReadTicket['ticket_status']) =>
    isOverdue({ excepted_close_date, ticket_status }, dayjs('2026-12-19T12:00'))
  // Both are one minute late. A ticket without a status or on hold still needs work, and the
  // timestamp may have a space or a T in the middle.
  expect([isLate('2026-12-19 11:59:00', null), isLate('2026-12-19T11:59:00', 'Hold')]).toEqual([true, true])
  expect([isLate('2026-12-19 12:01:00', 'Assigned'), isLate(null, 'Assigned')]).toEqual([false, false])
  // Both dates have passed, so only the status can make the result false. A ticket that awaits a
  // response counts as ended here.
  expect([isLate('2026-12-01 10:00:00', 'Awaiting response'), isLate('2026-12-01', 'Closed')]).toEqual([
    false,
    false,
  ])
})

test('takes the assignment of a copied ticket as the time at which it was raised', () => {
  // Ticket 1 has both events, so its raising at 10:00 wins over the assignment at 11:00. Ticket 2
  // has no raising, so its assignment at 12:00 takes that place.
  const events = [
    [1, 'Ticket Raised', '10:00'],
    [1, 'Ticket Assigned', '11:00'],
    [2, 'Ticket Assigned', '12:00'],
  ].map(([ticket_id, history_status, created_at]) => ({ ticket_id, history_status, created_at }))
  // The keys are strings although the events carry numbers, so a lookup has to convert the id
  // first.
  expect([...raisedMoments(events as TicketEvent[])]).toEqual([
    ['1', '10:00'],
    ['2', '12:00'],
  ])
})

test('shows a duration in hours, minutes and seconds, and none without an end', () => {
  // The third end is 5 days and 4 hours after the start. Hours do not roll over into days, so it
  // reads 124:00:00.
  const spans = ['2026-01-01 10:00:00', '2026-01-01 15:30:00', '2026-01-06 14:00:00', null].map((end) =>
    durationText('2026-01-01 10:00:00', end),
  )
  expect(spans).toEqual(['00:00:00', '05:30:00', '124:00:00', '-'])
})

it('lets the raiser cancel a ticket unless it has been finished in the meantime', async () => {
  const backend = createBackend()
  const service = backend.insert('service', { name: 'Lamps', active: true })
  const asha = backend.row('users', { email: 'asha@acme.co' })
  const ticket = { service_id: service.id, raised_by: asha.id, raised_date: '2020-01-01 10:00:00' }
  const { id } = backend.insert('tickets', { ...ticket, tkt_id: 'TKT-9', entity_id: 1 })
  // The allocation refers to the ticket by its `tkt_id`, whereas the alert and the history use the
  // numeric id.
  backend.insert('ticket_allocation', { ticket_no: 'TKT-9', assigned_to: 3, entity_id: 1 })
  const alert = backend.insert('esclationtrigger', { ticket_id: id, user_id: 3 })
  const client = await openClient('/ticket', { backend })
  await client.fill('Search', 'Lamps')
  await client.see('TKT-9')
  await client.click('Cancel TKT-9')
  // Only the next PUT fails. The direct requests below already go through again.
  client.fail('PUT', `tapi/tickets/${id}`)
  const dialog = await client.beside('Cancel the ticket')
  await dialog.fill('Comments', 'Mended')
  await dialog.click('Cancel the ticket')
  await client.see('Not saved')
  // Changes the ticket behind the page's back, as another user would. The dialog still holds the
  // old state, so cancelling must notice the new one.
  await $tenant.put(`tickets/${id}`, { ticket: { ticket_status: 'Awaiting response' } })
  await dialog.click('Cancel the ticket')
  await client.see('This ticket has been finished in the meantime.')
  // An empty status makes the ticket unfinished again. The same dialog can now succeed, with the
  // comment typed before the two failures.
  await $tenant.put(`tickets/${id}`, { ticket: { ticket_status: '' } })
  await dialog.click('Cancel the ticket')
  await client.missAfterwards('TKT-9')
  const cancelled = { comments: 'Mended', ticket_status: 'Cancelled' }
  expect(backend.row('tickets', { id })).toMatchObject(cancelled)
  // The history is a request of its own, so its row is only read once that request has been sent.
  await until(() => client.sent('POST', 'tapi/ticket_history').length > 0, 'the history')
  expect(backend.row('ticket_history', { ticket_id: id })).toMatchObject({
    history_status: 'Ticket Cancelled',
    comments: 'Mended',
  })
  // The alert is switched off rather than deleted, so its row must still exist.
  await until(
    () => backend.row('esclationtrigger', { id: alert.id }).active === false,
    'the end of the alert',
  )
})

// Each row names the button, a text shown while the ticket belongs to another entity, and a text
// that appears only after the switch.
it.each([
  ['Edit', 'Save', 'Description'],
  ['Action', 'Ticket History', 'Actions'],
  ['Cancel', 'Ticket History', 'Discussion'],
])(
  '"%s" only offers to switch the entity if the ticket belongs to another one',
  async (button, shown, hidden) => {
    const backend = createBackend()
    const { id: raised_by } = backend.row('users', { email: 'asha@acme.co' })
    backend.insert('tickets', { tkt_id: 'TKT-9', raised_by, raised_date: today(), entity_id: 2 })
    const client = await openClient('/ticket', { backend })
    await client.choose('Entity', 'South Plant')
    await client.click('Apply')
    await client.click(`${button} TKT-9`)
    await client.see('This belongs to South Plant. Switch there to work on it.')
    await client.see(shown)
    // `reads` looks at once and does not wait. It has to follow the wait for `shown`, or a page
    // that is still loading would pass.
    expect(client.reads(hidden)).toBe(false)

    const page = client.path
    // The stub keeps the test running where the page would reload, and lets it count the calls.
    const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
    await client.click('Switch')
    await expect.poll(() => reload).toHaveBeenCalledOnce()
    reload.mockRestore()
    expect([client.path, session.text('entity_name')]).toEqual([page, 'South Plant'])
    // Leaving the page and coming back takes the place of the reload, so the page is built again
    // with the new entity.
    await client.goTo('/ticket')
    await client.goTo(page)
    await client.see(hidden)
    expect(client.reads('This belongs to')).toBe(false)
  },
)

it('calculates durations from the time a ticket was raised, names the user, and links to closed tickets', async () => {
  const backend = createBackend()
  const asha = backend.row('users', { email: 'asha@acme.co' })
  // Keeps the year, the month and the hyphen after it, such as '2026-12-', so that a day can be
  // appended.
  const month = today().slice(0, 8)
  const ticket = {
    tkt_id: 'TKT-9',
    entity_id: 1,
    raised_by: 3,
    raised_date: `${month}01`,
    ticket_status: 'Closed',
    assigned_date: `${month}01 11:30:00`,
    closed_date: `${month}01 12:00:00`,
    assigned_to: [3],
  }
  const { id } = backend.insert('tickets', ticket)
  // The ticket was raised by user 3, but Asha created the event. The history line must name her.
  const event = { ...ticket, ticket_id: id, history_status: 'Ticket Raised', created_by: asha.id }
  backend.insert('ticket_history', { ...event, inserted_at: `${month}01 10:15:30` })
  const client = await openClient('/ticket_reports', { backend })
  await client.click('Ticket Ageing')
  await client.fill('Search', 'TKT-9')
  // The history puts the raising at 10:15:30, which leaves 01:14:30 until 11:30 and 01:44:30 until
  // 12:00. Counting from the bare `raised_date` would give 11:30:00 and 12:00:00 instead.
  await client.see('01:14:30')
  await client.see('01:44:30')
  const row = await client.beside('TKT-9')
  await row.click('TKT-9')
  await client.at(`/ticket/view/${id}?name=/ticket_reports`)
  await client.goTo('/ticket_reports')
  // The first request goes out before any filter is chosen, and then carries these fixed words in
  // place of ids.
  const { query } = client.sent('GET', 'tapi/gettickets/getAllTickets/ageingFilter')[0]!
  expect([query.get('dept_id'), query.get('user_id')]).toEqual(['dept', 'user_Id'])

  await client.click('Ticket History')
  await client.fill('Search', 'TKT-9')
  const line = await client.beside('TKT-9')
  await line.see('10:15:30')
  await line.see('Asha Rao')
  await line.click('TKT-9')
  await client.at(`/ticket/view/${id}?name=/ticket_reports`)
})

it('"BACK" shows the work of the same person again if a ticket was opened in "My tasks"', async () => {
  const client = await openClient('/show_list')
  await client.choose('Work of', 'Imran Sheikh')
  // The address says /showlist without an underscore, yet "BACK" has to lead to /show_list.
  await client.goTo('/ticket/view/1?id=1&name=/showlist')
  await client.click('BACK')
  await client.at('/show_list')
  expect(await client.valueOf('Work of')).toBe('Imran Sheikh')
})

it.each([
  ['Ticket Summary', 'Service'],
  ['Ticket Ageing', 'Management'],
])('restores the filters of "%s" after a ticket was viewed', async (report, department) => {
  const client = await openClient('/ticket_reports')
  await client.click(report)
  if (report === 'Ticket Ageing') await client.choose('Department', 'Select All')
  await client.choose('Department', department)
  await client.fill('Raised from', '01-02-2026')
  await client.click('Apply')
  await client.goTo('/ticket/view/1?name=/ticket_reports')
  await client.click('BACK')
  await client.at('/ticket_reports')
  await client.see(department)
  expect(await client.valueOf('Raised from')).toBe('01-02-2026')
  // Each report has its own endpoint, so the request to inspect depends on the report.
  const address = report === 'Ticket Ageing' ? 'getAllTickets/ageingFilter' : 'TicketSummary/byFilter'
  const asked = () => client.sent('GET', `tapi/gettickets/${address}`).at(-1)!.query
  const { id } = client.backend.row('department', { name: department })
  // Collects every key that begins with `dept_id`, so a list sent under several keys is covered
  // too. Exactly one department may remain, and the typed 01-02-2026 must be sent as 2026-02-01.
  await expect
    .poll(() => [
      [...asked()].filter(([key]) => key.startsWith('dept_id')).map(([, value]) => value),
      asked().get('from_date'),
    ])
    .toEqual([[String(id)], '2026-02-01'])
})

it('exports the status of open tickets, and the SLA as a duration', async () => {
  const backend = createBackend()
  const service_id = backend.insert('service', { name: 'Lamps', sla_reslove_tme: 90, entity_id: 1 }).id
  const ticket = { tkt_id: 'TKT-9', service_id, raised_by: 1, raised_date: `${today()} 10:00:00` }
  backend.insert('tickets', { ...ticket, entity_id: 1 })
  const client = await openClient('/ticket', { backend })
  await client.fill('Search', 'Lamps')
  await client.see('TKT-9')
  // Catches the file as the page hands it over for download, so that its real contents can be read
  // below.
  const made = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:tickets')
  await client.click('Export')
  await expect.poll(() => made).toHaveBeenCalled()
  const { rows } = await readFirstSheet(made.mock.calls[0]![0] as Blob)
  made.mockRestore()
  // The ticket was stored without a status, but the export has to say 'Open'. A `Date` shows that
  // the SLA cell holds a time value and not text.
  expect(rows).toMatchObject([{ cells: { status: 'Open', sla: expect.any(Date) } }])
})

it('shows an administrator the tickets of the last months, and keeps what they have begun to type', async () => {
  const backend = createBackend()
  // Keeps the original handler, because the replacement below would otherwise call itself.
  const { handle } = backend
  let tell = () => {}
  // The promise runs its callback immediately, so `tell` is the real resolver before any request
  // arrives.
  const earliest = new Promise<void>((resolve) => (tell = resolve))
  // Holds back only the answer about the earliest date. This leaves time to type half a date
  // before the period is known.
  backend.handle = async (request) => {
    if (request.url.includes('getMinDate')) await earliest
    return handle(request)
  }
  const client = await openClient('/ticket', { backend })
  await client.fill('Raised from', '05-0')
  tell()
  const lists = () => client.sent('GET', 'tapi/getTickets/filter')
  await until(() => lists().length > 0, 'the list')
  expect(lists()[0]!.query.get('from_date')).toBe(recentMonths().from)
  expect(await client.valueOf('Raised from')).toBe('05-0')

  // Without any dates, the next list would contain all tickets ever raised.
  await client.fill('Raised from', '')
  await client.click('Apply')
  await until(() => lists().length > 1, 'the next list')
  // The emptied field falls back to the start of the recent months.
  expect(lists()[1]!.query.get('from_date')).toBe(recentMonths().from)
})

it('lists the tickets of a new month when the user returns, unless they have chosen the end themselves', async () => {
  const client = await openClient('/ticket')
  const last = () => client.sent('GET', 'tapi/getTickets/filter').at(-1)?.query.get('to_date')
  const returnIn = (months: number) => {
    // Only `Date` is faked, so waiting and polling go on in real time. The second call starts from
    // the month already faked and therefore moves one month further.
    vi.useFakeTimers({ toFake: ['Date'], now: dayjs().add(months, 'month').startOf('month').toDate() })
    document.dispatchEvent(new Event('visibilitychange'))
  }
  // Calculated anew at each call, so it follows the faked clock.
  const monthEnd = () => dayjs().endOf('month').format('YYYY-MM-DD')
  await until(() => last() === monthEnd(), 'this month')
  returnIn(1)
  await until(() => last() === monthEnd(), 'the next month')
  const chosen = dayjs().date(20)
  await client.fill('Raised to', chosen.format('DD-MM-YYYY'))
  // The end date should stay the same, so it cannot show that a new list was requested. The number
  // of requests can.
  const before = client.sent('GET', 'tapi/getTickets/filter').length
  returnIn(1)
  await until(() => client.sent('GET', 'tapi/getTickets/filter').length > before, 'the same period')
  expect(last()).toBe(chosen.format('YYYY-MM-DD'))
  vi.useRealTimers()
})
