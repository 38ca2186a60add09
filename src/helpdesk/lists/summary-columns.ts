/*
 * Defines the columns of two ticket reports, the summary and the ageing report, as data that pairs
 * a heading and a row key with an optional formatter. Lookups that a ticket row can't answer
 * itself, the response time of a service and the moment a ticket was raised, are passed in as
 * functions. The durations are computed from two dates of the row when a cell is formatted. The
 * summary is built once and then arranged in two ways, while the ageing report has a single
 * arrangement.
 */
import type { Column } from '@/kit/lists/record-rows'
import { shownDate } from '@/kit/values/dates'
import { durationText, orDash, shownMoment, type ReportedTicket } from './report-ticket'

type TicketColumn = Column<ReportedTicket>

/** Returns the columns of the summary. `slaOf` returns the response time of a service. */
const summaryColumns = (slaOf: (service: unknown) => string): TicketColumn[] => [
  { text: 'Date', value: 'raised_date', width: 112, format: (date) => shownDate(date) || '-' },
  { text: 'Ticket No', value: 'tkt_id', lead: true },
  { text: 'Assigned By', value: 'assigned_by_name', format: orDash },
  { text: 'Assigned To', value: 'assignedto_list', format: orDash },
  { text: 'Status', value: 'ticket_status', chip: true, format: (status) => String(status || 'Open') },
  { text: 'Department', value: 'department', format: orDash },
  { text: 'SubDepartment', value: 'subdepartment', format: orDash },
  { text: 'Service', value: 'service', format: orDash },
  { text: 'Service Category', value: 'service_category', format: orDash },
  { text: 'Description', value: 'description', width: 200 },
  { text: 'Closed Date & Time', value: 'closed_date', format: shownMoment },
  { text: 'SLA', value: 'service_id', format: slaOf },
  {
    text: 'Actual Time Taken',
    value: 'time_taken',
    width: 124,
    // Ignores the cell's own value and works on the whole row, so `time_taken` serves only as the
    // column's key.
    format: (_, { assigned_date, closed_date }) => durationText(assigned_date, closed_date),
  },
  { text: 'Rating', value: 'cust_rating', align: 'end', format: orDash },
  { text: 'Raised By', value: 'raised_by_name', format: orDash },
  { text: 'Assigned Date & Time', value: 'assigned_date', format: shownMoment },
  { text: 'Hold Date & Time', value: 'hold_date', format: shownMoment },
  { text: 'Hold By', value: 'hold_by_name', format: orDash },
  { text: 'Closed By', value: 'closed_by_name', format: orDash },
]

/**
 * Returns the columns of the summary for the table and for the workbook. The workbook also has the
 * departments, and lists the category before the service.
 */
export function summaryReport(slaOf: (service: unknown) => string) {
  const all = summaryColumns(slaOf)
  const place = all.findIndex(({ text }) => text === 'Service')
  // Swaps two neighbours: "Service" is at index 7 and "Service Category" at 8, so both are
  // replaced in reverse order. This needs them to stay adjacent in the list above. `toSpliced`
  // returns a copy, so the table below keeps the service first.
  const exported = all.toSpliced(place, 2, all[place + 1]!, all[place]!)
  const columns = all.filter(({ text }) => text !== 'Department' && text !== 'SubDepartment')
  return { columns, exported }
}

/**
 * Returns the columns of the ageing report. `raisedAt` returns when a ticket was raised, because the ticket
 * itself only holds the day.
 */
export const ageingColumns = (raisedAt: (ticket: ReportedTicket) => string | null): TicketColumn[] => [
  { text: 'Ticket No', value: 'tkt_id', lead: true },
  { text: 'Ticket Status', value: 'ticket_status', chip: true, format: (status) => String(status || 'Open') },
  { text: 'Department', value: 'department', format: orDash },
  { text: 'SubDepartment', value: 'subdepartment', format: orDash },
  { text: 'Service Category', value: 'service_category', format: orDash },
  { text: 'Service', value: 'service', format: orDash },
  {
    text: 'Ticket Raised To Assigned',
    value: 'to_assigned',
    format: (_, row) => durationText(raisedAt(row), row.assigned_date),
  },
  {
    text: 'Ticket Hold To Reopen',
    value: 'to_reopen',
    format: (_, row) => durationText(row.hold_date, row.reopen_date),
  },
  {
    text: 'Ticket Assigned To Closed',
    value: 'to_closed',
    format: (_, row) => durationText(row.assigned_date, row.closed_date),
  },
  {
    text: 'Total Time Taken',
    value: 'total',
    // Without an assignment the total stays "-", even if the ticket has a raised and a closed
    // date.
    format: (_, row) => (row.assigned_date ? durationText(raisedAt(row), row.closed_date) : '-'),
  },
]
