import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import type { Allocation, Ticket } from './ticket'

/** One point of a checklist. */
export interface Checkpoint {
  checklist_id: Id
  tasks_id: Id
  /** Null if the task has no subtasks. */
  subtasks_id: Id | null
  tasks: string | null
  subtasks: string | null
  /** The technician's remark. */
  remark_chck?: string
  checked?: boolean
}

/** The id of the frequency "every 270 days". Its checklist depends on the number of the visit. */
const EVERY_270_DAYS = 5

/** Returns the address that loads the checklist of a ticket. */
export function checklistAddress(ticket: Ticket, { tkt_catg, tkt_chck_catg }: Allocation): string {
  const id = ticket.tkt_id
  if (isOff(ticket.auto_save_flag)) return path`get_checklist_tkt_catg/${tkt_chck_catg ?? 0}/${id}`
  return sameId(ticket.frequency_id, EVERY_270_DAYS)
    ? path`get_chck_data_tsdays/${id}/${tkt_catg ?? 0}/${ticket.visit_no ?? 0}`
    : path`get_chck_and_cnt_data/${id}/${tkt_chck_catg ?? 0}`
}

/** Whether the technician has to fill in the checklist: it must be for the category of the ticket. */
export const hasChecklist = (points: readonly Checkpoint[], { tkt_catg, tkt_chck_catg }: Allocation) =>
  points.length > 0 && sameId(tkt_catg, tkt_chck_catg)

/** Returns all points of a checklist as they are saved, ticked or not. */
export const checkpointRows = (
  points: readonly Checkpoint[],
  ticket_id: Id,
  users_id: Id,
  { tkt_catg: tkt_catg_id }: Allocation,
) =>
  points.map(({ checklist_id, tasks_id: task_id, subtasks_id: subtask_id, checked, remark_chck }) => ({
    checklist_id,
    task_id,
    subtask_id,
    ticket_id,
    users_id,
    tkt_catg_id,
    checked: checked ?? false,
    remark: remark_chck ?? '',
  }))

/** A checklist point as a technician has saved it. */
export interface CheckedPoint {
  checklist: string | null
  technician: string | null
  task: string | null
  subtasks: string | null
  remarks: string | null
  completed: number
  user_id: Id
  /** How many points this technician has ticked. */
  true_rows: number
}

const share = (part: number, whole: number) => ((100 / whole) * part).toFixed(2)

/**
 * Returns the percentage of a checklist that is done: in total, and by each technician out of an equal part.
 */
export function checklistShares(rows: readonly CheckedPoint[]) {
  const technicians = [
    ...new Map(rows.toReversed().map((row) => [String(row.user_id), row])).values(),
  ].reverse()
  if (technicians.length === 0) return null
  const ticked = technicians.reduce((sum, { true_rows }) => sum + Number(true_rows), 0)
  return {
    total: share(Math.trunc(ticked), rows.length),
    technicians: technicians.map(({ technician, true_rows }) => ({
      name: technician ?? '',
      share: true_rows ? share(true_rows, rows.length / technicians.length) : ' -- ',
    })),
  }
}
