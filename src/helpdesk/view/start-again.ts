import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { sendAll } from '@/kit/requests/send-all'
import type { Allocation } from '../tickets/ticket'
import { changeAllocation } from '../tickets/ticket-writes'
import { allocationAdder } from '../work/allocation-rows'

/** Returns a new part like this one, not finished yet. */
const freshRow = (row: Allocation): Omit<Allocation, 'id'> => ({
  assigned_to: row.assigned_to,
  ticket_no: row.ticket_no,
  assigned_status: row.assigned_status || 0,
  sequence_order: row.sequence_order || 0,
  sequence_status: row.sequence_status || false,
  reassignment: row.reassignment || false,
  expected_closure_date: row.expected_closure_date || null,
  task: row.task || null,
  description: row.description || null,
  dependent_on: row.dependent_on || null,
  entity: session.text('ENTITY_ID'),
})

interface Outcome {
  /** Parts that could not be started again and are as they were before. */
  kept: Allocation[]
  /** Parts that may have been ended and could neither be started again nor restored. */
  lost: Allocation[]
}

/** Ends all parts of a ticket and gives them to the same people again. */
export async function startAgain(rows: readonly Allocation[]): Promise<Outcome> {
  const ended = await sendAll(rows, ({ id }) => changeAllocation(id, { active: false }))
  const fresh = await sendAll(
    ended.done.map(({ item }) => item),
    (row) => allocationAdder(rows)(freshRow(row)),
  )
  // A part may have been ended although the response was lost.
  const open = [...ended.failed, ...fresh.failed].map(({ item }) => item)
  const back = await sendAll(open, ({ id }) => changeAllocation(id, { active: true }))
  for (const { error } of [...ended.failed, ...fresh.failed, ...back.failed]) logFailure('Start again', error)
  return { kept: back.done.map(({ item }) => item), lost: back.failed.map(({ item }) => item) }
}
