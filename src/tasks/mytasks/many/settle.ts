import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { runChain, type Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { isBlank, sameId } from '@/kit/values/ids'
import { now } from '@/kit/values/dates'
import { fullTime } from '@/kit/values/time-of-day'
import type { ClosingStatus } from '../closing/closing'
import { clearTriggers, isActive, type Definition } from '../closing/definition'
import { escalateNext } from '../closing/follow-up'
import type { Surroundings } from '../items/surroundings'
import { nameOfItem, type Occurrence, type TaskItem } from '../items/task-item'
import { getDifference, scoreOf, type Slab } from '../slab-score'
import { missedSince, type DateRange } from '../succession/fast-forward'
import type { Due } from '../succession/steps'

/** Overdue work that is settled together with all that its task has asked for since. */
export interface Lapsed {
  item: TaskItem
  status: ClosingStatus
  range: DateRange
  slabs: readonly Slab[]
  definition: Definition
}

/** How work is closed that nobody has commented on. */
export function closingFields(item: TaskItem, status: ClosingStatus, slabs: readonly Slab[], at: string) {
  const user = session.text('USER_ID')
  return {
    ...scoreOf(slabs, getDifference(item.start_date, item.end_time, at)),
    status,
    completion_date: at,
    updated_by_id: user,
    updated_by: user,
  }
}

/** The missed occurrences, already closed, and the next one behind them. */
function rowsToInsert(
  { item, status, range, slabs, definition }: Lapsed,
  { daysOff }: Surroundings,
  at: string,
) {
  const missed = missedSince(item, definition, range, daysOff)
  if (!missed) return null
  const user = session.text('USER_ID')
  const row = (due: Due) => ({
    users_id: user,
    created_by: user,
    entity: session.text('ENTITY_ID'),
    checklist_tasks_id: item.task_id,
    checklist_subtasks_id: item.subtask_id,
    frequency: item.frequency,
    ...due,
  })
  const closing = { ...closingFields(item, status, slabs, at), delayed: true }
  return {
    closed: missed.closed.map((due) => ({ ...row(due), ...closing })),
    open: missed.open && row(missed.open),
  }
}

type Inserted = ReturnType<typeof rowsToInsert> & object
type Rows = (Inserted['closed'][number] | NonNullable<Inserted['open']>)[]

const insertOnce = () =>
  createOnce(
    async (rows: Rows) => {
      const last = rows.at(-1)!
      const answer = await $tenant.get(path`tasks_assigned/${last.users_id}/show/${last.start_date}`, {
        params: { entity_id: last.entity },
      })
      const isStored = listOf<Occurrence>(answer).some(
        (row) =>
          sameId(row.checklist_tasks_id, last.checklist_tasks_id) &&
          sameId(row.checklist_subtasks_id, last.checklist_subtasks_id) &&
          row.start_date === last.start_date &&
          fullTime(row.start_time) === fullTime(last.start_time),
      )
      return isStored ? rows : undefined
    },
    async (rows: Rows) => {
      await $tenant.post('assigned_tasks_multiple_insert', { assigned__tasks: rows })
      return rows
    },
  )

/** Settles one task; answers whether that has come to its end. What has failed can be tried again. */
export async function settleWork(lapsed: Lapsed, around: Surroundings): Promise<boolean> {
  const item = { ...lapsed.item }
  const name = nameOfItem(item)
  const at = now()
  const rows = rowsToInsert({ ...lapsed, item }, around, at)
  const insert = insertOnce()
  const isDone = isActive(isBlank(item.subtask_id) ? item.task_active : item.subtask_active)
  const steps: Step[] = [{ failure: `${name} was not settled.`, run: () => clearTriggers(item) }]
  if (rows) {
    steps.push({
      failure: `${name} was not settled.`,
      run: () =>
        $tenant.put(path`assigned_tasks/${item.id}`, {
          assigned__tasks: {
            id: item.id,
            ...closingFields(item, lapsed.status, lapsed.slabs, at),
            delayed: true,
            entity: session.text('ENTITY_ID'),
          },
        }),
    })
  }
  const following: Rows = rows ? [...rows.closed, ...(rows.open ? [rows.open] : [])] : []
  if (Number(item.switch_task_flags) !== 1 && isDone && following.length > 0) {
    steps.push({
      failure: `${name} is closed, but its missed and next dates are not stored.`,
      async run() {
        await insert(following)
        if (!rows?.open) return
        // Settled work is settled, whether somebody will be alerted about the next or not.
        await escalateNext(rows.open, item, around.users, true).catch((error) =>
          logFailure('Escalations', error),
        )
      },
    })
  }
  return runChain(steps)
}
