import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { TICKET_COLOURS } from '@/people/route-change/ticket-colours'

/** A service ticket for one lift. */
export interface Ticket {
  tkt_id: Id
  /** The ticket number. */
  request_id: string
  status: string
  date_of_request: string | null
  branch: string | null
  lift_code: string | null
  ticket_category: string | null
  contact_person_name: string | null
  contact_person_number: string | null
  assigned_date: string | null
  assigned_by: string | null
  description: string | null
  /** The position of the lift. */
  latitude: string | number | null
  longitude: string | number | null
  lift_address: string | null
  /** 1 if the ticket is a planned visit. */
  auto_save_flag: number
  frequency_id: Id | null
  visit_no: number | null
  physical_voucher_attachment: string | null
  lift_id: Id | null
}

/**
 * A technician on a ticket, with data about the whole ticket. A ticket without technicians has one such row
 * or none.
 */
export interface Allocation {
  allocate_id?: Id
  assigned_to?: Id
  assigned_names?: string
  /** The number of technicians, and how many of them have finished. */
  tkt_count: number
  tkt_close_count: number
  /** 0 if any one technician can finish the ticket, 1 if all have to. */
  assigned_status?: number
  /** 1 if the technicians work one after the other. */
  sequence_status?: number
  tkt_status: string
  tkt_catg: Id | null
  /** The category that the ticket's checklist is for. */
  tkt_chck_catg: Id | null
  created_by: Id | null
  status?: string
}

/** Whether a technician was taken off the ticket. Some responses still include these rows. */
export const isFormer = ({ status }: Allocation): boolean => status === 'Open'

/**
 * Whether the ticket can be closed after the user's own work: one technician is enough, or all have finished.
 */
export const isWorkDone = ({ assigned_status, tkt_close_count, tkt_count }: Allocation): boolean =>
  !isOn(assigned_status) || String(tkt_close_count) === String(tkt_count)

/** The signed-in technician's own progress on a ticket. */
export interface OwnTimes {
  travel_start_time: string | null
  work_start_time: string | null
  work_end_time: string | null
  emp_status: string | null
  work_from_date?: string | null
}

export const hasEnded = (own: OwnTimes | null | undefined): boolean => own?.emp_status === 'Completed'

/** The next step for the people working on a ticket, by its status. */
const NEXT_STEPS: ReadonlyMap<string, string> = new Map([
  ['Open', 'Assign Technician'],
  ['Assigned', 'Travel Start'],
  ['Travel Started', 'Start Work'],
  ['Site Mismatch', 'Start Work'],
  ['In progress', 'Pause / Close'],
])
export const nextStep = (status: string) => NEXT_STEPS.get(status) ?? 'View Ticket'

/** The colours of the button for a ticket without technicians. */
const UNASSIGNED = { background: '#FF6F00', color: '#000' }

/** Returns the colours of the button that opens a ticket, or nothing if its status is unknown. */
export const nextStepStyle = (status: string) => (status === 'Open' ? UNASSIGNED : TICKET_COLOURS.get(status))
