/*
 * Goes through all planned visits and turns those that are near and still covered into open
 * tickets, each with an entry in the history. The id of the ticket is written back to the visit,
 * so a later run passes over it.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { isUnder } from './contract-state'
import { appliesOn } from './dues'

/** How many days ahead tickets are created. */
const AHEAD = 31

/** Creates tickets for the visits of the next weeks, as planned by the contracts that then apply. */
export function raiseVisits(records: Records) {
  const [today, last] = [toDay(records.now), toDay(addDays(records.now, AHEAD))]
  for (const visit of records.all('visit_frequency')) {
    const { start_date, ticket_id, contract_id, lift_id } = visit
    const ticket_date = String(start_date).slice(0, 10)
    // Both ends count: today and the day 31 days ahead get tickets. Dates are compared as text,
    // which works because year, month and day come in that order.
    if (ticket_id || ticket_date < today || ticket_date > last) continue
    const contract = records.get('contract_details', contract_id)
    // The contract is judged on the day of the visit, not today, so one that is replaced before
    // then gets no ticket.
    if (!contract || !appliesOn(records, contract)(ticket_date)) continue
    if (!isUnder(records, contract, Number(lift_id), ticket_date)) continue
    const ticket = records.insert('ticket_detail', {
      ticket_code: `V-${visit.id}`,
      ticket_date,
      lift_id,
      customer_id: contract.customer_id,
      ticket_category: visit.visit_type_id,
      frequency_id: visit.frequency,
      visit_no: visit.visit_no,
      status: 'Open',
      auto_assign: true,
      created_by: null,
    })
    records.update('visit_frequency', visit.id, { ticket_id: ticket.id })
    const entry = { ticket_no: ticket.ticket_code, operation: 'Created', done_by: null }
    records.insert('fmsticket_detail_history', entry)
  }
}
