import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runChain } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { isBlank, sameId } from '@/kit/values/ids'
import { now } from '@/kit/values/dates'
import { isOn } from '@/kit/values/switches'
import { fullTime } from '@/kit/values/time-of-day'
import { readSlabs } from '../closing/closing'
import { clearTriggers, readDefinition } from '../closing/definition'
import { escalateNext } from '../closing/follow-up'
import { isGiven } from '../closing/post-next'
import { expectClosable, storeClosing, type ClosingStatus } from '../items/stored-work'
import type { Surroundings } from '../items/surroundings'
import { nameOfItem, type Occurrence, type TaskItem } from '../items/task-item'
import { getDifference, scoreOf, type Slab } from '../slab-score'
import { missedSince, type DateRange, type Missed } from '../succession/fast-forward'
import type { Due } from '../succession/steps'

/** Overdue work that is settled together with all that its task has asked for since. */
export interface Lapsed {
  item: TaskItem
  status: ClosingStatus
  range: DateRange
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

/** What is stored of every occurrence of the task. */
const occurrenceOf = (item: TaskItem, due: Due) => {
  const user = session.text('USER_ID')
  return {
    users_id: user,
    created_by: user,
    entity: session.text('ENTITY_ID'),
    checklist_tasks_id: item.task_id,
    checklist_subtasks_id: item.subtask_id,
    frequency: item.frequency,
    ...due,
  }
}

type Rows = ReturnType<typeof occurrenceOf>[]

const insertOnce = () =>
  createOnce({
    async find(rows: Rows) {
      const last = rows.at(-1)!
      const answer = await $tenant.get(path`tasks_assigned/${last.users_id}/show/${last.start_date}`, {
        params: { entity_id: last.entity },
      })
      return listOf<Occurrence>(answer).filter(
        (row) =>
          sameId(row.checklist_tasks_id, last.checklist_tasks_id) &&
          sameId(row.checklist_subtasks_id, last.checklist_subtasks_id) &&
          row.start_date === last.start_date &&
          fullTime(row.start_time) === fullTime(last.start_time),
      )
    },
    // It is the same work, whoever has stored it.
    known: () => [],
    create: async (assigned__tasks) =>
      void (await $tenant.post('assigned_tasks_multiple_insert', { assigned__tasks })),
  })

/**
 * Settles one task; answers whether that has come to its end. What has failed can be tried again, and `ended` is told
 * whenever the end is reached.
 */
export function settleWork(
  { item: given, status, range }: Lapsed,
  { users, daysOff }: Surroundings,
  ended: () => unknown,
): Promise<boolean> {
  const item = { ...given }
  const name = nameOfItem(item)
  const at = now()
  const insert = insertOnce()
  const isActiveTask = isOn(isBlank(item.subtask_id) ? item.task_active : item.subtask_active)
  const isLast = !isActiveTask || Number(item.switch_task_flags) === 1
  let closing: ReturnType<typeof closingFields> & { delayed: true }
  let missed: Missed | null

  return runChain(
    [
      {
        failure: `${name} was not settled.`,
        async run() {
          await expectClosable(item)
          const slabs = await readSlabs(item.checklist_id)
          missed = missedSince(item, await readDefinition(item), range, daysOff)
          closing = { ...closingFields(item, status, slabs, at), delayed: true }
          await clearTriggers(item)
          if (!missed) return
          await storeClosing(item, { id: item.id, ...closing, entity: session.text('ENTITY_ID') })
          given.Status = status
        },
      },
      {
        failure: `${name} is closed, but its missed and next dates are not stored.`,
        async run() {
          if (!missed || isLast) return
          const rows: Rows = missed.closed.map((due) => ({ ...occurrenceOf(item, due), ...closing }))
          const open = missed.open && occurrenceOf(item, missed.open)
          if (open && !(await isGiven(open))) rows.push(open)
          if (rows.length) await insert(rows)
          if (!open) return
          // Settled work is settled, whether somebody will be alerted about the next or not.
          await escalateNext(open, item, users, true).catch((error) => logFailure('Escalations', error))
        },
      },
      { failure: `${name} is settled.`, run: ended },
    ],
    path`assigned_tasks/${item.id}`,
  )
}
