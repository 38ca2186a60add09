/*
 * Describes the walk-in sales report: the rows, the totals above it and the columns for screen and
 * export. `totalsOf` turns the lists in the answer into labelled numbers and gives 0 for a missing
 * one. `columns` and `exported` share the same column objects, so a change to one of these shows
 * in both.
 */
import type { Column } from '@/kit/lists/record-rows'
import { shownDate, shownTime } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** A sales line with the details of its walk-in. */
export interface ReportLine {
  id: Id
  walkins_id: Id
  [field: string]: unknown
}

export interface ReportTotals {
  walkin_count: unknown[]
  /**
   * Added up, unlike the other lists, of which only the length counts. `['2', null, 3]` gives 5,
   * because what is not a number adds 0.
   */
  walk_heads: unknown[]
  conversion: unknown[]
  exist_count: unknown[]
  new_count: unknown[]
}

/** Returns the totals above the report by their labels. */
export const totalsOf = (answer: Partial<ReportTotals>): Record<string, number> => ({
  'Walk-ins with sales lines': answer.walkin_count?.length ?? 0,
  'Walk heads': (answer.walk_heads ?? []).reduce<number>((sum, heads) => sum + (Number(heads) || 0), 0),
  Conversions: answer.conversion?.length ?? 0,
  'Existing customers': answer.exist_count?.length ?? 0,
  'New customers': answer.new_count?.length ?? 0,
})

/**
 * Accepts 1, '1' and true as yes. Null, a missing value and other numbers give 'No'.
 */
const yesOrNo = (value: unknown) => (Number(value) === 1 ? 'Yes' : 'No')

const ID: Column<ReportLine> = { text: 'Walkin ID', value: 'walkins_id', format: (id) => `W-${id}` }
const NAME: Column<ReportLine> = { text: 'Walkin Name', value: 'walkins_name', lead: true }
const REST: Column<ReportLine>[] = [
  { text: 'Email', value: 'walkins_email' },
  { text: 'Mobile No', value: 'walkins_phone' },
  { text: 'Division', value: 'division_name' },
  { text: 'Counter', value: 'subdivision_name' },
  { text: 'Salesman', value: 'employee_name' },
  { text: 'Branch', value: 'branch_name' },
  { text: 'Converted', value: 'converted', format: yesOrNo },
  { text: 'In Date', value: 'walkins_date', format: shownDate },
  { text: 'In Time', value: 'walkins_time', format: shownTime },
]

export const columns = [ID, NAME, ...REST]

/**
 * Walkheads comes between the name and the shared columns, so it cannot just be appended. An empty
 * number of heads is written as '0'.
 */
export const exported: Column<ReportLine>[] = [
  ID,
  NAME,
  { text: 'Walkheads', value: 'walk_heads', align: 'end', format: (heads) => String(heads || 0) },
  ...REST,
  { text: 'Customer Type', value: 'customer_type' },
  { text: 'Others Comment', value: 'customer_type_comment' },
  { text: 'Campaign', value: 'campaigns' },
  { text: 'Occasion', value: 'occasions' },
  { text: 'Sold Weight', value: 'jwel_wt', align: 'end' },
  { text: 'Comments', value: 'comments' },
  { text: 'Follow Up', value: 'follow_up' },
  { text: 'Reason', value: 'reason' },
  { text: 'Booked', value: 'booking', format: yesOrNo },
]
