import type { Id } from '@/kit/values/ids'

/** A ticket as it was at one event. */
export interface HistoryEntry {
  id: Id
  ticket_id?: Id
  created_at: string
  created_by: Id | null
  history_status: string
  raised_by_name: string | null
  assignedto_list: string[] | null
  hold_by_name: string | null
  hold_comments: string | null
  reopened_by_name: string | null
  reopen_comments: string | null
  closed_by_name: string | null
  comments: string | null
}

/** `doer` is the user who caused the event, for entries that do not name them. */
type Lines = [label: string, text: (entry: HistoryEntry, doer?: string) => string | null | undefined][]

const raised: Lines = [
  ['Raised by', (entry) => entry.raised_by_name],
  ['Assigned to', (entry) => entry.assignedto_list?.join(',')],
]
const assigned: Lines = [...raised, ['Assigned by', (_, doer) => doer]]
const closed: Lines = [
  ['Closed By', (entry, doer) => entry.closed_by_name ?? doer],
  ['Comments', (entry) => entry.comments],
]

const lines: Partial<Record<string, Lines>> = {
  'Ticket Raised': raised,
  'Ticket Assigned': assigned,
  'Ticket Reassigned': assigned,
  'Ticket Edited': [['Edited by', (_, doer) => doer]],
  'Ticket Hold': [
    ['Hold by', (entry) => entry.hold_by_name],
    ['Comments', (entry) => entry.hold_comments],
  ],
  'Ticket Reopened': [
    ['Reopened by', (entry) => entry.reopened_by_name],
    ['Comments', (entry) => entry.reopen_comments],
  ],
  'Ticket In Progress': closed,
  'Ticket Awaiting response': closed,
  // The raiser causes this event, but `closed_by_name` is the person who did the work.
  'Ticket Closed': [
    ['Closed By', (entry, doer) => doer ?? entry.closed_by_name],
    ['comments', (entry) => entry.comments],
  ],
  'Ticket Assigned Automatically': [raised[1]!],
  'Ticket Cancelled': [
    ['Cancelled by', (_, doer) => doer],
    ['Comments', (entry) => entry.comments],
  ],
}

/** Returns the details of an event. Empty ones are left out. */
export const historyLines = (entry: HistoryEntry, doer?: string) =>
  (lines[entry.history_status] ?? []).flatMap(([label, read]) => {
    const text = read(entry, doer)
    return text ? [{ label, text }] : []
  })
