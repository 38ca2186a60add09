import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { Refusal } from '../../engine/refusal'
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

/** Returns the record that a body holds under this key, and rejects any other body. */
function sentAs(key: string, { body }: Call): Record<string, unknown> {
  const sent = body[key]
  if (!isRecord(sent)) throw new Refusal(422, `"${key}" is missing.`)
  return sent
}

/** Returns the call for a step of a ticket. Everyone who works on the ticket can use it. */
const stepFrom = (
  allowed: (ticket: Row) => boolean,
  key: string,
  more: (call: Call) => object = () => ({}),
) =>
  change('ticket_detail', {
    by: 'ticket_id=id',
    allowed,
    ofPeople: true,
    set(call) {
      const sent = Object.entries(sentAs(key, call)).filter(([name]) => STEP.has(name))
      return { ...Object.fromEntries(sent), ...more(call) }
    },
  })

/** Cancelled and closed tickets have no next step. Paused ones must be reassigned first. */
const step = (key: string) => stepFrom(({ status }) => !isFinal(status) && status !== 'Pause', key)

const ALLOCATION = 'fms_ticket_detail_allocation_params'
const own = { by: 'user_id=assigned_to', where: { active: true } }

/** Returns the call that applies a step to the assignment of one technician. */
const allocationStep = (key: string) =>
  change('fms_ticket_detail_allocation', { ...own, set: (call) => sentAs(key, call) })

export const liftTicketCalls: Calls = {
  'PUT assign_techie/:ticket_id': step('ticket_detail_params'),
  'PUT emp_travel_start_emp_tkt/:ticket_id': step('ticket_detail_params'),
  'PUT emp_start_tkt_dtl/:ticket_id': step('ticket_detail_params'),
  'PUT emp_miss_match_tkt_dtl/:ticket_id': step('ticket_detail_params'),
  'PUT close_tkt/:ticket_id': step('close_tkt_dtl'),
  'PUT tkt_cust_close/:ticket_id': step('cust_close'),
  'PUT tkt_hold_cmt/:ticket_id': step('hold_cmt'),
  'PUT cancel_tkt_detail/:ticket_id': step('cancel_tkt_detail'),
  // A reassigned ticket is dated today, even if its visit was planned for another day.
  'PUT reassign_tkt_detail/:ticket_id': stepFrom(
    ({ status }) => !isFinal(status),
    'reassign_tkt_detail',
    ({ now, withProposals }) => (withProposals ? { ticket_date: toDay(now) } : {}),
  ),

  // Here, `time_in` is the start of the journey, not of the work.
  'PUT emp_travel_start_tkt/:ticket_id/:user_id': change('fms_ticket_detail_allocation', {
    ...own,
    set(call) {
      const { time_in, travel_start_date } = sentAs(ALLOCATION, call)
      return { travel_start_date, travel_start_time: time_in }
    },
  }),
  'PUT emp_start_tkt_allocate/:ticket_id/:user_id': allocationStep(ALLOCATION),
  'PUT emp_miss_match_tkt_allocate/:ticket_id/:user_id': allocationStep(ALLOCATION),
  'PUT close_tkt_allocation/:ticket_id/:user_id': allocationStep('close_tkt_allocate'),
  'PUT hold_tkt_allocation/:ticket_id/:user_id': allocationStep('hold_tkt_allocation'),
  'PUT cancel_tkt_allocation/:ticket_id': change('fms_ticket_detail_allocation', {
    where: { active: true },
    set: (call) => sentAs('cancel_tkt_allocate', call),
  }),
  'PUT reassign_tkt_allocation/:allocation_id': change('fms_ticket_detail_allocation', {
    by: 'allocation_id=id',
    set: (call) => sentAs('reassign_tkt_allocate', call),
  }),
  'PUT reassign_tkt_hstry/:ticket_no': change('fmsticket_detail_history', {
    set: (call) => ({ active: sentAs('reassign_tkt_hstry', call).active }),
  }),

  'POST mutliple_insert_tkt_dtl_allocate': bulk('fms_ticket_detail_allocation'),
  'POST multiple_insert_tkt_chckpoints': bulk('checkpoints'),
  'GET get_tkt_history_data/:ticket_no': list('fmsticket_detail_history', {
    by: '',
    only: ({ active }) => active !== false,
    answers: 'inserted_at operation comments done_by_name assigned_user_name',
  }),
}
