/*
 * Checks the rules for service tickets: which actions a user is offered, how assignments and
 * checklists are written, which times and places are accepted, and how the work list is split and
 * searched. Small builders supply valid tickets and allocations, and a test overrides just the
 * fields it is about. Several cases deliberately send numbers as strings or booleans, as some
 * responses do. Requests are answered by a stub, and tests that depend on the current time set a
 * fake clock and put the real one back.
 */
import { describe, expect, it, test, vi } from 'vitest'
import { resumable } from '@/kit/requests/chain'
import { answerRequests } from '../../../test/client'
import { allocationRows, assignmentNote, availableFor, withoutRepeats, type Assignment } from './assignment'
import {
  checklistAddress,
  checklistShares,
  checkpointRows,
  hasChecklist,
  type CheckedPoint,
} from './checkpoints'
import { awaitedTechnician, offeredActions, type Action, type TicketState } from './offered-actions'
import { momentFault, workStart } from './moments'
import { isWithinSite } from './site'
import { isWorkDone, type Allocation, type OwnTimes, type Ticket } from './ticket'
import type { TicketWork } from './use-ticket'
import { closeSteps, type Closing } from './work-steps'
import { matches, serverClock, splitTickets, type WorkTicket } from './work/work-list'

/**
 * The cast hides that fields not given here are undefined at run time, so a function that reads
 * another field needs it in `entries`.
 */
const ticket = (entries: Partial<Ticket> = {}) =>
  ({ tkt_id: 7, request_id: 'T-7', status: 'Assigned', auto_save_flag: 0, ...entries }) as Ticket

/**
 * The entries are spread last, so even an explicit `assigned_to: undefined` replaces the 5. One
 * case below builds a row without a technician that way.
 */
const allocation = (entries: Partial<Allocation> = {}): Allocation => ({
  allocate_id: 1,
  assigned_to: 5,
  tkt_count: 1,
  tkt_close_count: 0,
  assigned_status: 0,
  sequence_status: 0,
  tkt_status: 'Assigned',
  tkt_catg: 1,
  tkt_chck_catg: 1,
  created_by: 9,
  status: 'Assigned',
  ...entries,
})

describe('offers', () => {
  const times = (travel: string | null, work: string | null, emp_status = 'Assigned'): OwnTimes => ({
    travel_start_time: travel,
    work_start_time: work,
    work_end_time: null,
    emp_status,
  })
  // The user is technician 5, the first of two, unless `entries` says otherwise. With
  // `sequence_status` 0 the two work independently; with 1 they follow `order`. New rows are built
  // on each call, so a test may change them.
  const state = (status: string, entries: Partial<TicketState> = {}, sequence_status = 0): TicketState => ({
    ticket: ticket({ status }),
    allocations: [
      allocation({ tkt_status: status, sequence_status }),
      allocation({ assigned_to: 6, tkt_status: status, sequence_status }),
    ],
    order: [5, 6],
    own: null,
    userId: 5,
    dispatches: false,
    ...entries,
  })
  // User 9 is also the `created_by` of the default allocation, so this dispatcher raised the
  // ticket. Cases with user 8 show a dispatcher who did not.
  const admin = { dispatches: true, userId: 9 }
  /** A ticket that both technicians have to finish, with the number of those who have. */
  const closed = (tkt_close_count: number): TicketState => ({
    ...state('In progress', { own: times('09:00', '10:00', 'Completed') }),
    allocations: [
      allocation({ tkt_status: 'In progress', assigned_status: 1, tkt_count: 2, tkt_close_count }),
    ],
  })
  // Both pauses are offered together, and in this order, because `toEqual` also compares the order
  // of the actions.
  const paused = ['YET TO REPAIR', 'SHUTDOWN'] as const

  // A title that starts with an ellipsis continues the one before it, so the order of the rows
  // matters to the reader. An empty allocation list means that the ticket has no technicians,
  // whereas undefined means that they could not be loaded, and then nothing is offered. In
  // `closed(1)` one of two has finished and the user has to wait; in `closed(2)` both have, and
  // the ticket can be ended.
  it.each<[string, TicketState, Action[]]>([
    ['the assignment of an open ticket to dispatchers', state('Open', admin), ['ASSIGN']],
    ['… even if it has no allocations', state('Open', { ...admin, allocations: [] }), ['ASSIGN']],
    ['… and to no one else', state('Open'), []],
    [
      'dispatchers to reopen a ticket that has lost its technicians',
      state('Assigned', { ...admin, allocations: [] }),
      ['REASSIGN'],
    ],
    [
      '… also if the server sends a row without a technician',
      state('Travel Started', {
        ...admin,
        allocations: [allocation({ assigned_to: undefined, tkt_status: 'Travel Started' })],
      }),
      ['REASSIGN'],
    ],
    ['… even after the work has begun', state('In progress', { ...admin, allocations: [] }), ['REASSIGN']],
    ['… but not if they could not be loaded', state('Assigned', { ...admin, allocations: undefined }), []],
    ['the journey to the technician', state('Assigned'), ['TRAVEL']],
    ['… also to the first of a sequence', state('Assigned', {}, 1), ['TRAVEL']],
    ['… but not to the second', state('Assigned', { userId: 6 }, 1), []],
    ['the start after the journey', state('Travel Started', { own: times('09:00', null) }), ['START']],
    ['the start after a wrong location', state('Site Mismatch', { own: times('09:00', null) }), ['START']],
    ['no start for a paused ticket', state('Pause', { own: times('09:00', null) }), []],
    [
      'the end of work and pauses to a technician at work',
      state('In progress', { own: times('09:00', '10:00', 'In progress') }),
      ['RUNNING SUCCESSFULLY', ...paused],
    ],
    [
      'only pauses to the second of a sequence at work',
      state('In progress', { userId: 6, own: times('09:00', '10:00') }, 1),
      [...paused],
    ],
    [
      'the end of work even if a colleague has set out since',
      state('Travel Started', { own: times('09:00', '10:00', 'In progress') }),
      ['RUNNING SUCCESSFULLY', ...paused],
    ],
    ['nothing after the user has finished', closed(1), []],
    ['… unless all have finished and the ticket is still open', closed(2), ['RUNNING SUCCESSFULLY']],
    ['dispatchers to take a ticket back or cancel it', state('Assigned', admin), ['REASSIGN', 'CANCEL']],
    [
      '… but not to take back a ticket raised by someone else',
      state('Assigned', { dispatches: true, userId: 8 }),
      ['CANCEL'],
    ],
    [
      '… except where the work is planned',
      state('Assigned', { dispatches: true, userId: 8, takesBackAny: true }),
      ['REASSIGN', 'CANCEL'],
    ],
    [
      '… and where the technician is at the wrong site',
      { ...state('Site Mismatch', admin), takesBackAny: true },
      ['REASSIGN'],
    ],
    [
      '… and where the work has begun',
      { ...state('In progress', admin), takesBackAny: true },
      ['REASSIGN', 'CANCEL'],
    ],
    [
      'dispatchers to take back a ticket at any stage if all its technicians have left',
      state('In progress', { dispatches: true, userId: 8, left: new Set(['5', '6']) }),
      ['REASSIGN', 'CANCEL'],
    ],
    [
      '… or the one whose turn it is',
      state('Travel Started', { dispatches: true, userId: 8, left: new Set(['5']) }, 1),
      ['REASSIGN'],
    ],
    [
      '… but not if only one of several has left',
      state('Travel Started', { dispatches: true, userId: 8, left: new Set(['5']) }),
      [],
    ],
    ['dispatchers to resume a paused ticket', state('Pause', admin), ['UNPAUSE']],
    ['nothing for a closed ticket', state('Closed', admin), []],
  ])('%s', (_, given, expected) => expect(offeredActions(given)).toEqual(expected))

  // The turn passes on by the technician's own `status` in the first row, while `tkt_status` stays
  // "In progress" for the whole ticket.
  it('the journey to the second of a sequence once the first has finished', () => {
    const given = state('In progress', { userId: 6 }, 1)
    given.allocations![0]!.status = 'Completed'
    expect(offeredActions(given)).toEqual(['TRAVEL'])
    // Nobody is awaited any more, since it is now the user's own turn.
    expect(awaitedTechnician(given)).toBeUndefined()
  })

  it('no action to the second of a sequence, but the name of the technician whose turn it is', () => {
    const given = state('Assigned', { userId: 6 }, 1)
    given.allocations![0]!.assigned_names = 'Gopal'
    expect(awaitedTechnician(given)).toBe('Gopal')
    // The same ticket seen by technician 5 names nobody, because that user is the one whose turn
    // it is.
    expect(awaitedTechnician({ ...given, userId: 5 })).toBeUndefined()
  })
})

/** Some responses contain numbers as strings or booleans. */
const written = (entries: object) => allocation(entries as Partial<Allocation>)

// The rule has to be read as a switch, since the text "0" is truthy in JavaScript and would
// otherwise count as "all have to finish". The counts are compared as text, so "2" equals 2. A
// missing rule means that one technician is enough.
it.each<[string, object, boolean]>([
  ['one technician is enough, as a string', { assigned_status: '0', tkt_count: 2, tkt_close_count: 1 }, true],
  ['all have to finish, as a string', { assigned_status: '1', tkt_count: 2, tkt_close_count: 1 }, false],
  ['all have to finish, as a boolean', { assigned_status: true, tkt_count: 2, tkt_close_count: 1 }, false],
  [
    'all have finished, counted as a string',
    { assigned_status: 1, tkt_count: '2', tkt_close_count: 2 },
    true,
  ],
  ['there is no rule', { assigned_status: null, tkt_count: 2, tkt_close_count: 1 }, true],
])('knows whether a ticket waits for others if %s', (_, entries, expected) =>
  expect(isWorkDone(written(entries))).toBe(expected),
)

// The count of finished technicians arrives either as a record with a number or as a list with a
// text, and both have to lead to the closing request.
it.each<[string, unknown]>([
  ['a record', { sts_completed: 2 }],
  ['a list', [{ sts_completed: '2' }]],
])('closes a ticket after the last technician if the server counts them in %s', async (_, data) => {
  // Collects method and address of each request, while the stub gives the same answer to all of
  // them.
  const sent: string[] = []
  answerRequests(async (config) => {
    sent.push(`${config.method} ${config.url}`)
    return { data: { data }, status: 200, statusText: '', headers: {}, config }
  })
  // This row still says one of two, so `isWorkDone` is false for it. The answered count of 2 is
  // the newer figure.
  const whole = allocation({ assigned_status: 1, tkt_count: 2, tkt_close_count: 1 })
  const known = { ticket: ticket(), allocations: [whole], own: { emp_status: 'Completed' } }
  // Holds just the parts of `TicketWork` set up here, hence the double cast. If the steps come to
  // use another member, it has to be added.
  const work = { id: 7, userId: 5, whole, known } as unknown as TicketWork
  await resumable(closeSteps(work, () => ({ comment: 'Done' }) as Closing, 0)).press()
  // Looks for the address anywhere among the requests, so the test does not fix their number or
  // order.
  expect(sent.join()).toContain('close_tkt/7')
})

// `%j` prints the value as JSON, which keeps the text "1" and the boolean apart in the test
// titles.
it.each(['1', true])(
  'keeps technicians in order if the server sends the sequence as %j',
  (sequence_status) => {
    const rows = [written({ sequence_status }), written({ assigned_to: 6, sequence_status })]
    const given = { ticket: ticket(), allocations: rows, order: [5, 6], own: null, dispatches: false }
    expect(offeredActions({ ...given, userId: 5 })).toEqual(['TRAVEL'])
    // This is the telling result: technician 6 is offered nothing because the sequence is
    // recognised and 5 comes first.
    expect(offeredActions({ ...given, userId: 6 })).toEqual([])
  },
)

describe('technicians', () => {
  const form = (entries: Partial<Assignment>): Assignment => ({
    rule: 'Any one',
    technicians: [5, 6],
    turns: null,
    ...entries,
  })
  // Technician 6 comes first here but second in `technicians`, so the order of the saved rows
  // shows which of the two lists was used.
  const turns = [
    { assigned_to: 6, expected_closure_date: '2026-12-30' },
    { assigned_to: 5, expected_closure_date: null },
  ]

  it('are saved according to the chosen rule', () => {
    const common = {
      ticket_no: 'T-7',
      ticket_id: 7,
      status: 'Assigned',
      expected_closure_date: '',
      description: '',
    }
    // Under "Any one" the turns are ignored: the rows follow `technicians`, and the date given for
    // technician 6 is not saved.
    expect(allocationRows(ticket(), form({ turns }))).toEqual([
      { ...common, assigned_status: 0, sequence_order: 0, assigned_to: 5 },
      { ...common, assigned_status: 0, sequence_order: 0, assigned_to: 6 },
    ])
    // `toEqual` tells the text "1" from the number 1, so these cases also fix the type in which
    // each rule is written.
    expect(allocationRows(ticket(), form({ rule: 'All', technicians: [5] }))).toEqual([
      { ...common, assigned_status: '1', sequence_order: '0', assigned_to: 5 },
    ])
    const inOrder = { assigned_status: '1', sequence_status: true }
    // With turns the order counts from 1 and follows `turns`. Each row takes the date of its own
    // turn, and the null of technician 5 is saved as an empty text.
    expect(allocationRows(ticket(), form({ rule: 'All', turns }))).toEqual([
      { ...common, ...inOrder, sequence_order: 1, assigned_to: 6, expected_closure_date: '2026-12-30' },
      { ...common, ...inOrder, sequence_order: 2, assigned_to: 5 },
    ])
  })

  it('have one turn each', () => {
    // The last argument is the place of the turn being filled, counted from 0. Technician 6 is
    // taken by turn 0, while 5 remains because it is the choice of turn 1 itself.
    expect(availableFor([{ id: 5 }, { id: 6 }], turns, 1)).toEqual([{ id: 5 }])
    const twice = [turns[1]!, turns[1]!]
    // The first use is kept and the repeat is emptied. The turn itself stays, so the list does not
    // get shorter.
    expect(withoutRepeats(twice).map(({ assigned_to }) => assigned_to)).toEqual([5, null])
  })
})

describe('a checklist', () => {
  const point = { checklist_id: 3, subtasks_id: null, tasks: 'Doors', subtasks: null }

  it('is loaded from an address that depends on the kind of ticket', () => {
    // The two categories differ so that the addresses reveal which one is used: 2 for an unplanned
    // ticket, 4 for a visit with frequency 5, and 2 again for frequency 1.
    const row = allocation({ tkt_catg: 4, tkt_chck_catg: 2 })
    expect(checklistAddress(ticket(), row)).toBe('get_checklist_tkt_catg/2/7')
    // The text "0" has to count as unplanned although it is truthy.
    expect(checklistAddress({ ...ticket(), auto_save_flag: '0' as never }, row)).toContain('tkt_catg')
    const visit = { auto_save_flag: 1, visit_no: 3 }
    expect(checklistAddress(ticket({ ...visit, frequency_id: 5 }), row)).toBe('get_chck_data_tsdays/7/4/3')
    expect(checklistAddress(ticket({ ...visit, frequency_id: 1 }), row)).toBe('get_chck_and_cnt_data/7/2')
    // A point alone does not make a checklist: the answer is false for this row, whose two
    // categories differ.
    expect(hasChecklist([{ ...point, tasks_id: 1 }], row)).toBe(false)
  })

  it('saves each task without subtasks separately', () => {
    const points = [
      { ...point, tasks_id: 1, checked: true },
      { ...point, tasks_id: 2, remark_chck: 'loose' },
    ]
    // A missing `checked` is saved as false and a missing remark as an empty text. `toMatchObject`
    // allows further fields in a row, but the number of rows has to agree.
    expect(checkpointRows(points, 7, 5, allocation())).toMatchObject([
      { task_id: 1, checked: true, remark: '' },
      { task_id: 2, checked: false, remark: 'loose' },
    ])
  })

  it('shows how much of it is done, and by whom', () => {
    // Five rows belong to each technician, and `true_rows` repeats that technician's count of done
    // points on every one of them. Adding it up over the rows would count the same points several
    // times.
    const rows = [...Array(10).keys()].map(
      (place) =>
        ({
          user_id: place < 5 ? 1 : 2,
          technician: place < 5 ? 'A' : 'B',
          true_rows: place < 5 ? 4 : 3,
        }) as CheckedPoint,
    )
    // A has 4 of 5 points, which is 80.00, and B has 3 of 5, which is 60.00. Together that makes 7
    // of 10, or 70.00.
    expect(checklistShares(rows)).toEqual({
      total: '70.00',
      technicians: [
        { name: 'A', share: '80.00' },
        { name: 'B', share: '60.00' },
      ],
    })
    // Without rows there is no share to work out, and null tells that apart from a checklist of
    // which nothing is done.
    expect(checklistShares([])).toBeNull()
  })
})

test.each([
  ['on the same day', '2026-03-09', '22:00', '2026-03-09 22:00'],
  ['on the day before, if entered after midnight', '2026-03-10', '23:50', '2026-03-09 23:50'],
])('finds the start of work %s', (_, work_from_date, work_start_time, expected) => {
  // Months count from 0, so this is 10 March 2026, 00:20. A start at 23:50 on that date would lie
  // in the future and is therefore moved to 9 March; 22:00 on 9 March is already past and stays.
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 0, 20) })
  const { date, time } = workStart({ work_from_date, work_start_time } as OwnTimes)!
  // The real clock is back before the comparison, so a wrong result does not leave the fake one
  // running.
  vi.useRealTimers()
  expect(`${date} ${time}`).toBe(expected)
})

// An empty text means that there is no fault. The start is 9 March, 03:00: an end at 02:00 that
// day is refused, but 04:00 on 8 March is accepted.
test.each([
  ['an hour after the start', '2026-03-09', '05:00', ''],
  ['before the start on the same day', '2026-03-09', '02:00', 'Not before 03:00, when the work started'],
  ['a day before the start was entered', '2026-03-08', '04:00', ''],
  ['in the future', '2026-03-10', '12:30', 'This is in the future'],
])('checks an end of work %s', (_, date, time, fault) => {
  // It is noon on 10 March, so 12:30 on that day is half an hour ahead.
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 12) })
  expect(momentFault({ date, time }, { date: '2026-03-09', time: '03:00' })).toBe(fault)
  vi.useRealTimers()
})

test('names the expected closure dates of an assignment for the history', () => {
  const form = { rule: 'All' as const, technicians: [5, 6], description: 'Bring oil' }
  const nameOf = (id: unknown) => (id === 5 ? 'Imran' : 'Gopal')
  const day = { expected_closure_date: '2027-01-04' }
  // Without turns the date of the whole assignment is named, without a technician and with the day
  // first.
  expect(assignmentNote({ ...form, ...day, turns: null }, nameOf)).toBe(
    'Bring oil\nExpected closure: 04-01-2027',
  )
  const turns = [
    { assigned_to: 6, expected_closure_date: '2027-01-05' },
    { assigned_to: 5, expected_closure_date: null },
  ]
  // With turns their own dates replace the common one, so 4 January does not appear. Technician 5
  // has no date and is left out.
  expect(assignmentNote({ ...form, ...day, turns }, nameOf)).toBe(
    'Bring oil\nExpected closure: Gopal 05-01-2027',
  )
  // With neither a description nor a date the note is empty, without a heading or a line break.
  expect(assignmentNote({ ...form, turns: null, description: '' }, nameOf)).toBe('')
})

test('counts a device within a hundred metres as being at the lift', () => {
  const lift = { latitude: '28.6', longitude: '77.2' }
  // A degree of latitude is about 111 km, so 0.0008 degrees are about 89 metres and 0.001 degrees
  // about 111. The position of the lift is given as text, as responses may send it.
  expect(isWithinSite({ latitude: 28.6008, longitude: 77.2 }, lift)).toBe(true)
  expect(isWithinSite({ latitude: 28.601, longitude: 77.2 }, lift)).toBe(false)
})

describe('the work list', () => {
  const work = (request_id: string, assigned_date: string | null, status: string) =>
    ({ request_id, assigned_date, status, buildingname: 'Tower One' }) as WorkTicket
  const tickets = [
    work('T-1', '2026-12-20', 'Closed'),
    work('T-2', '2026-12-24', 'Pause'),
    work('T-3', null, 'Open'),
    work('T-4', null, 'Cancel'),
  ]

  it('shows a ticket in every list it belongs to', () => {
    const lists = splitTickets(tickets, '2026-12-24')
    // The names of the lists are dropped here, so the expected result depends on the order in
    // which `splitTickets` creates them.
    const ids = Object.values(lists).map((list) => list.map(({ request_id }) => request_id))
    // T-2, dated on the given day and paused, is in the first three lists. T-3 has no date and
    // still appears in two.
    expect(ids).toEqual([['T-2'], ['T-2', 'T-3'], ['T-2'], ['T-1', 'T-3', 'T-4'], ['T-1']])
  })

  it('ignores upper and lower case in a search', () => {
    // The search covers the status as well as the building: "PAUSE" finds T-2 alone, "tower" finds
    // all four by "Tower One".
    expect(tickets.filter((ticket) => matches(ticket, 'PAUSE'))).toHaveLength(1)
    expect(tickets.filter((ticket) => matches(ticket, 'tower'))).toHaveLength(4)
  })

  it('finds a ticket whose number is not sent as text', () => {
    // A number has no text methods, so it has to be turned into text first. The match may also
    // begin in the middle: "04" is found in 204.
    expect(matches({ ...tickets[0]!, request_id: 204 }, '04')).toBe(true)
  })

  it('shows the server time in the time zone of its users', () => {
    // The time carries no zone and is read as UTC. Five and a half hours later, 20:00 on 19
    // December becomes 1:30 on the 20th, so the day changes too.
    expect(serverClock('2026-12-19T20:00:00')).toEqual({ day: 'Dec 20, 2026', time: '1:30 AM' })
    expect(serverClock('')).toBeNull()
  })
})
