/*
 * Plans two visits around the day on which a newer contract takes over, and checks which of them
 * gets a ticket.
 */
import { expect, test } from 'vitest'
import { addDays, toDay } from '../../engine/dates'
import { toIds } from '../../engine/values'
import { callOf } from '../../testing'
import { raiseVisits } from './planned-visits'

test('raises the visits of a renewed contract until the new one begins', () => {
  const { records } = callOf('Administrator')
  const day = (days: number) => toDay(addDays(records.now, days))
  const contract = records.where('contract_details', { status: 'Contract Renewed' })[0]!
  records.update('contract_details', contract.id, { merged_date: day(7) })
  const [lift_id] = toIds(contract.lift_ids)
  // Day 6 is the last one of the old contract. Day 7 is the merge date itself, which already
  // belongs to the newer one.
  const visits = [6, 7].map((days) =>
    records.insert('visit_frequency', { contract_id: contract.id, lift_id, start_date: day(days) }),
  )
  raiseVisits(records)
  const isRaised = visits.map(({ id }) => Boolean(records.get('visit_frequency', id)!.ticket_id))
  expect(isRaised).toEqual([true, false])
})
