import type { Id } from '@/kit/values/ids'
import { chosenText, OTHERS, toChoice, type WordOrText } from '../others'

/** A counter: one of the subdivisions of a division. */
export interface Counter {
  id: Id
  name: string
  division_id: Id
}

/** A record of what happened at one counter. */
export interface SalesLine {
  id: Id
  walkins_id?: Id
  division_name: string | null
  subdivision_name: string | null
  employee_name: string | string[] | null
  /** Missing in rows of the sales report. They lack other fields as well, so they cannot be edited. */
  employee_id?: Id[] | null
  show_manager: Id[] | null
  converted: boolean | number
  in_time: string | null
  jwel_wt: string | null
  jwel_no: string | null
  comments: string | null
  follow_up: string | null
  reason: string | null
  booking: boolean | number | null
}

/** Returns the salesmen of a line with their names, even if they have left the sales team since. */
export function salesmenOf({ employee_id, employee_name }: SalesLine) {
  const names = [employee_name ?? []].flat()
  return names.length === employee_id?.length ? employee_id.map((id, at) => ({ id, name: names[at] })) : []
}

export const REASONS = ['Design', 'Price/Budget', 'Discount', OTHERS]

export interface SalesLineForm extends Pick<
  SalesLine,
  'employee_id' | 'show_manager' | 'in_time' | 'jwel_wt' | 'jwel_no' | 'comments' | 'follow_up'
> {
  converted: boolean
  booking: boolean
  reason: WordOrText
}

export const newLine = (now: string): SalesLineForm => ({
  employee_id: [],
  show_manager: [],
  in_time: now,
  jwel_wt: '',
  jwel_no: '',
  comments: '',
  follow_up: '',
  converted: true,
  booking: false,
  reason: toChoice(null, REASONS),
})

export const toLineForm = (line: SalesLine): SalesLineForm => ({
  employee_id: line.employee_id ?? null,
  show_manager: line.show_manager,
  in_time: line.in_time,
  jwel_wt: line.jwel_wt,
  jwel_no: line.jwel_no,
  comments: line.comments,
  follow_up: line.follow_up,
  converted: Boolean(Number(line.converted)),
  booking: Boolean(Number(line.booking)),
  reason: toChoice(line.reason, REASONS),
})

/**
 * Returns the fields to send whenever a line is saved. `noted` holds those that are only sent for a new line.
 */
export const lineBody = (form: SalesLineForm, walkin: Id, entity: string, noted: object = {}) => ({
  entity,
  converted: form.converted,
  reason: chosenText(form.reason),
  employee_id: form.employee_id,
  show_manager: form.show_manager,
  jwel_wt: form.jwel_wt,
  jwel_no: form.jwel_no,
  comments: form.comments,
  follow_up: form.follow_up,
  ...noted,
  walkins_id: walkin,
  booking: form.booking,
})
