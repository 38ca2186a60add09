import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import type { Row } from '../../engine/table'
import { isRecord, words } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { change } from '../../mechanisms/change'
import { list } from '../../mechanisms/list'

const isFinal = (status: unknown) => status === 'Cancel' || status === 'Closed'

/** Fields that a step of a ticket can change. The lift, for example, stays the same. */
const STEP = new Set(
  words(`
    status assigned_by assigned_date auto_assign ticket_raised_time user_comment rating physical_voucher_attachment
  `),
)

/** Returns the call for a step of a ticket. Everyone who works on the ticket can use it. */
const stepFrom = (allowed: (ticket: Row) => boolean, more: (call: Call) => object = () => ({})) =>
  change('ticket_detail', {
    by: 'ticket_id=id',
    allowed,
    ofPeople: true,
    set(call) {
      const sent = Object.values(call.body).find(isRecord) ?? call.body
      return { ...Object.fromEntries(Object.entries(sent).filter(([name]) => STEP.has(name))), ...more(call) }
    },
  })

/** Cancelled and closed tickets have no next step. Paused ones must be reassigned first. */
const step = stepFrom(({ status }) => !isFinal(status) && status !== 'Pause')

const own = { by: 'user_id=assigned_to', where: { active: true } }

/** Applies a step to the assignment of one technician. */
const allocationStep = change('fms_ticket_detail_allocation', own)

export const liftTicketCalls: Calls = {
  'PUT assign_techie/:ticket_id': step,
  'PUT emp_travel_start_emp_tkt/:ticket_id': step,
  'PUT emp_start_tkt_dtl/:ticket_id': step,
  'PUT emp_miss_match_tkt_dtl/:ticket_id': step,
  'PUT close_tkt/:ticket_id': step,
  'PUT tkt_cust_close/:ticket_id': step,
  'PUT tkt_hold_cmt/:ticket_id': step,
  'PUT cancel_tkt_detail/:ticket_id': step,
  // A reassigned ticket is dated today, even if its visit was planned for another day.
  'PUT reassign_tkt_detail/:ticket_id': stepFrom(
    ({ status }) => !isFinal(status),
    ({ now, withProposals }) => (withProposals ? { ticket_date: toDay(now) } : {}),
  ),

  // Here, `time_in` is the start of the journey, not of the work.
  'PUT emp_travel_start_tkt/:ticket_id/:user_id': change('fms_ticket_detail_allocation', {
    ...own,
    set: ({ body }: Call) => {
      const { time_in, travel_start_date } = Object.values(body).find(isRecord) ?? body
      return { travel_start_date, travel_start_time: time_in }
    },
  }),
  'PUT emp_start_tkt_allocate/:ticket_id/:user_id': allocationStep,
  'PUT emp_miss_match_tkt_allocate/:ticket_id/:user_id': allocationStep,
  'PUT close_tkt_allocation/:ticket_id/:user_id': allocationStep,
  'PUT hold_tkt_allocation/:ticket_id/:user_id': allocationStep,
  'PUT cancel_tkt_allocation/:ticket_id': change('fms_ticket_detail_allocation', { where: { active: true } }),
  'PUT reassign_tkt_allocation/:allocation_id': change('fms_ticket_detail_allocation', {
    by: 'allocation_id=id',
  }),
  'PUT reassign_tkt_hstry/:ticket_no': change('fmsticket_detail_history', { set: { active: false } }),

  'POST mutliple_insert_tkt_dtl_allocate': bulk('fms_ticket_detail_allocation'),
  'POST multiple_insert_tkt_chckpoints': bulk('checkpoints'),
  'GET get_tkt_history_data/:ticket_no': list('fmsticket_detail_history', {
    by: '',
    only: ({ active }) => active !== false,
    answers: 'inserted_at operation comments done_by_name assigned_user_name',
  }),
}
