import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { ifListed, wasRejected } from '@/kit/requests/rejections'
import { sendEach } from '@/kit/requests/send-all'
import { isTimeout } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { fullTime } from '@/kit/values/time-of-day'
import { readSubtasks } from '../../plan/assigned-record'
import { openWorkOf } from '../../plan/work-of'
import type { DayRow } from './day-rows'

const workOfRow = ({ task_id, noof_minutes, start_date, start_time, day_no }: DayRow) => ({
  noof_minutes,
  start_date,
  start_time,
  day_no,
  checklist_tasks_id: task_id,
  // My Tasks lists and closes work by its frequency. This work has a single date.
  frequency: 'Custom Date',
})

/** Returns functions that assign the tasks of a case. No one gets a task twice, even after retries. */
export function handingOut() {
  const origin = currentOrigin()
  /** Work that was or may have been saved, by task, subtask and person. `isSure` means that it was saved. */
  const given = new Map<string, { task: Id; isSure: boolean }>()

  async function hasGot(person: Id, subtask: Id | undefined, { task_id, start_date, start_time }: DayRow) {
    const open = await openWorkOf(person, { task: task_id, subtask }, origin)
    return open.some(
      (row) => row.start_date === start_date && fullTime(row.start_time) === fullTime(start_time),
    )
  }

  async function give(row: DayRow, users_id: Id, subtask?: Id) {
    const key = [row.task_id, subtask, users_id].join()
    const note = (isSure: boolean) => given.set(key, { task: row.task_id, isSure })
    const look = () => hasGot(users_id, subtask, row)
    const before = given.get(key)
    if (before?.isSure) return
    // If the user may not see the work of a colleague, assume that it was not assigned.
    if (before && (await ifListed(look()))) return note(true)
    note(false)
    const assigned__tasks = {
      users_id,
      ...workOfRow(row),
      ...(subtask && { checklist_subtasks_id: subtask }),
    }
    try {
      await $tenant.post('assigned_tasks', { assigned__tasks })
    } catch (error) {
      // After a timeout, the request may still reach the server, so keep the entry.
      const isThere = wasRejected(error) ? false : await look().catch(() => undefined)
      if (isThere === false && !isTimeout(error)) given.delete(key)
      if (!isThere) throw error
    }
    note(true)
  }

  return {
    /** Returns the tasks that someone has, or may have. They can no longer be moved. */
    givenTasks: () => new Set([...given.values()].map(({ task }) => task)),

    /** Assigns the task, or each of its subtasks. Returns false if all subtasks are deleted. */
    async create_assigned_tasks(row: DayRow): Promise<boolean> {
      const subtasks = row.hasSubtasks
        ? (await readSubtasks(row.task_id)).filter(({ active }) => !isOff(active)).map(({ id }) => id)
        : [undefined]
      const pieces = subtasks.flatMap((subtask) => row.assignes.map((person) => ({ person, subtask })))
      await sendEach(pieces, async ({ person, subtask }) => give(row, person, subtask))
      return subtasks.length > 0
    },
  }
}
