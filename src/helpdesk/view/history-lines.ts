import type { Id } from '@/kit/values/ids'

/** The ticket as it stood at one event. */
export interface HistoryEntry {
  id: Id
  created_at: string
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

type Lines = [label: string, text: (entry: HistoryEntry) => string | null | undefined][]

const given: Lines = [
  ['Raised by', (entry) => entry.raised_by_name],
  ['Assigned to', (entry) => entry.assignedto_list?.join(',')],
]
const closed: Lines = [
  ['Closed By', (entry) => entry.closed_by_name],
  ['Comments', (entry) => entry.comments],
]

const lines: Partial<Record<string, Lines>> = {
  'Ticket Raised': given,
  'Ticket Assigned': given,
  'Ticket Reassigned': given,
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
  'Ticket Closed': [closed[0]!, ['comments', (entry) => entry.comments]],
}

/** What an event tells beside its name; nothing when all of it is empty. */
export const historyLines = (entry: HistoryEntry) =>
  (lines[entry.history_status] ?? []).flatMap(([label, read]) => {
    const text = read(entry)
    return text ? [{ label, text }] : []
  })
