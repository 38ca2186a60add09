/*
 * Checks the three rule tables against tickets in different statuses. In the base ticket, user 1
 * is the raiser, user 2 the person in charge and user 3 the assignee. Each row changes some of its
 * fields and gives the names expected from each table, in order.
 */
import { expect, test } from 'vitest'
import type { Ticket } from '../tickets/ticket'
import { cardActions, listActions, offeredActions, paneActions } from './ticket-actions'

const ticket = {
  raised_by: 1,
  person_incharge: [2],
  assigned_to: [3],
  hold_by: null,
} as Partial<Ticket> as Ticket

/**
 * With names but no ids, nobody counts as a worker, so "Close" is not offered.
 */
const named = { assignedto_list: ['Someone who has left'] }

test.each<[Partial<Ticket>, user: number, pane: string[], card: string[], list: string[]]>([
  [{ ticket_status: null, assigned_to: null }, 1, ['Hold'], ['Hold'], ['Edit', 'View', 'Action', 'Cancel']],
  [{ ticket_status: '', assigned_to: [] }, 2, ['Assign', 'Hold'], ['Assign', 'Hold'], ['View', 'Action']],
  // Some lists contain 0 or "" instead of null.
  [
    JSON.parse('{"ticket_status":0,"assigned_to":""}'),
    2,
    ['Assign', 'Hold'],
    ['Assign', 'Hold'],
    ['View', 'Action'],
  ],
  [{ ticket_status: 'Assigned' }, 2, ['Assign', 'Hold'], ['Hold'], ['View', 'Action']],
  [{ ticket_status: 'In progress' }, 3, ['Close'], ['Close'], ['View', 'Action']],
  // The assignees are only known by name.
  [{ ...named, ticket_status: 'Assigned', assigned_to: [] }, 3, [], [], ['View', 'Action']],
  [{ ticket_status: 'Hold', hold_by: 2 }, 2, ['Reopen'], ['Reopen', 'Close'], ['View', 'Action']],
  [{ ticket_status: 'Hold', hold_by: 2 }, 3, [], ['Close'], ['View', 'Action']],
  [{ ticket_status: 'Hold', hold_by: undefined }, 2, ['Reopen'], ['Reopen', 'Close'], ['View', 'Action']],
  [{ ticket_status: 'Hold', hold_by: undefined }, 3, [], ['Close'], ['View', 'Action']],
  [{ ticket_status: 'Awaiting response' }, 1, [], ['Close'], ['View', 'Action']],
  [{ ticket_status: 'Awaiting response' }, 3, [], [], ['View', 'Action']],
  [{ ticket_status: 'Cancelled' }, 2, [], ['Hold'], ['View', 'Action']],
])('with %o, offers user %i the right actions', (changes, user, pane, card, list) => {
  // An explicit undefined replaces the null in hold_by, so the holder rule falls back to the
  // raiser and the person in charge: user 2 may reopen, user 3 may not.
  const shown = { ...ticket, ...changes }
  expect(offeredActions(paneActions, shown, user)).toEqual(pane)
  // For user 3 and a ticket on hold, two card rules match, yet "Close" is expected once.
  expect(offeredActions(cardActions, shown, user)).toEqual(card)
  expect(offeredActions(listActions, shown, user)).toEqual(list)
})

test('does not offer an action of the list without the right to it', () => {
  // With all rights, user 1 would get Edit, View, Action and Cancel here.
  const mine = { ...ticket, ticket_status: '' as const }
  expect(offeredActions(listActions, mine, 1, (right) => right === 'landing')).toEqual(['View'])
})
