import type { Attachment } from '@/kit/values/files'
import type { Id } from '@/kit/values/ids'

/** The status of a ticket. Open tickets have none. */
export type TicketStatus =
  'Assigned' | 'In progress' | 'Hold' | 'Reopened' | 'Awaiting response' | 'Closed' | 'Cancelled'

/** A user's request for a service. Lists leave out the files. */
export interface Ticket {
  id: Id
  /** The number that users see. */
  tkt_id: string
  department_id: Id | null
  subdepartment_id: Id | null
  service_category_id: Id
  service_id: Id
  service_dept: Id[] | null
  person_incharge: Id[] | null
  description: string | null
  file_details?: Attachment[] | null
  is_auto: boolean | null
  sla: string | null
  raised_by: Id
  raised_date: string
  created_by?: Id
  updated_by?: Id
  excepted_response_date: string | null
  excepted_close_date: string | null
  ticket_status: TicketStatus | '' | null
  assigned_to: Id[] | null
  assigned_dept: Id[] | null
  assigned_by: Id | null
  assigned_date: string | null
  hold_comments: string | null
  hold_by: Id | null
  hold_date: string | null
  reopen_comments: string | null
  reopened_by: Id | null
  reopen_date: string | null
  comments: string | null
  closed_by: Id | null
  closed_date: string | null
  closed_attach?: Attachment[] | null
  cust_status: string | null
  cust_rating: number | string | null
  cust_comments: string | null
  /** The number of the copy that was created when the raiser rejected the result. */
  forward_to: string | null
  forward_flag: 'Forward' | null
  parent_ticket_id: Id | null
  entity?: Id
}

/** The names that the server adds to a ticket when it is loaded. */
export interface TicketNames {
  raised_by_name: string
  assignedto_list: string[]
  service: string
  service_category: string
  department: string
  subdepartment: string
  assigned_by_name: string
  hold_by_name: string
  closed_by_name: string
}

export type ReadTicket = Ticket & Partial<TicketNames>

/** One assignee's part of a ticket. */
export interface Allocation {
  id: Id
  ticket_no: string
  ticket_id?: Id
  assigned_to: Id
  /** 0 if anyone can close the ticket, 1 if all assignees have to close their part. */
  assigned_status?: 0 | 1 | null
  sequence_status?: boolean | null
  /** The position in a fixed order, from 1. Missing or 0 if there is no order. */
  sequence_order?: number | string | null
  expected_closure_date?: string | null
  task?: string | null
  description?: string | null
  /** The position of the task that this one depends on. */
  dependent_on?: number | string | null
  ticket_expected_close_date?: string | null
  status?: 'completed' | '' | null
  with_slab?: number | string | null
  without_slab?: number | null
  slab_flag?: boolean | null
  time_taken_to_close?: number | null
  closed_date?: string | null
  active?: boolean
  reassignment?: boolean
  entity?: Id
}
