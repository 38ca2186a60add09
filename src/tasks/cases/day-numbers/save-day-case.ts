import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import type { LeaverCheck } from '../../plan/leavers'
import type { DayRow } from './day-rows'
import { isByDayNumber } from '../case-records'
import { handingOut } from './hand-out'

export interface DayCase {
  id: Id | null
  description: string | null
  start_date: string | null
  start_time: string | null
}

interface StoredCase extends DayCase {
  id: Id
  active?: unknown
  particulars?: string | null
}

/** Loads the active cases by day number. Cases with particulars come from other pages and are left out. */
const readDayCases = async (checklist: Id) =>
  (await rowsOrNone<StoredCase>($tenant.get(path`case_instance/${checklist}/instance`))).filter(
    (row) => !isOff(row.active) && isByDayNumber(row),
  )

/** Loads the case by day number of a checklist. There is at most one. */
export const readDayCase = async (checklist: Id): Promise<DayCase | undefined> =>
  (await readDayCases(checklist))[0]

interface Outcome {
  /** Tasks that were not saved, or not assigned to everyone. */
  missing: string[]
  /** Tasks that no one gets because all their subtasks are deleted. */
  empty: string[]
  /** Tasks that no one gets because all their assignees have left. */
  unassigned: string[]
}

/**
 * Returns the function that saves the case, then its tasks, then everyone's work. Calling it again after a
 * failure assigns only what people do not have yet.
 */
export function dayCaseSaver(checklist: Id, leavers: LeaverCheck) {
  const body = ({ description, start_date, start_time }: DayCase) => ({
    instance: { checklist_id: checklist, description, start_date, start_time },
  })
  const change = ({ id }: { id: Id }, instance: DayCase) =>
    $tenant.put(path`case_instance/${id}`, body(instance))
  const create = createOnce({
    find: () => readDayCases(checklist),
    // A checklist has only one case by day number, no matter who started it.
    known: () => [],
    create: async (instance: DayCase) =>
      (await $tenant.post<{ data: { id: Id } }>('case_instance/', body(instance))).data.data,
    change,
  })
  const { create_assigned_tasks, givenTasks } = handingOut()

  async function saveinstance(instance: DayCase, rows: readonly DayRow[]): Promise<Outcome> {
    if (instance.id === null) instance.id = (await create(instance)).id
    else await change({ id: instance.id }, instance)

    const tasks = await sendAll(rows, ({ task_id, assignes, noof_minutes, start_date, start_time, day_no }) =>
      $tenant.put(path`chcklist_tasks/${task_id}`, {
        chcklist_tasks: {
          assignes,
          noof_minutes,
          start_date: [start_date],
          start_time: [start_time],
          day_no,
        },
      }),
    )
    if (tasks.failed.length) return { missing: namesOf(tasks.failed), empty: [], unassigned: [] }
    const left = await leavers(rows.flatMap(({ assignes }) => assignes))
    const due = rows.map((row) => ({
      ...row,
      assignes: row.assignes.filter((person) => !left.has(String(person))),
    }))
    const work = await sendAll(due, create_assigned_tasks)
    const empty = work.done.filter(({ item, answer }) => !answer && item.assignes.length)
    const unassigned = due.filter(({ assignes }, place) => !assignes.length && rows[place]!.assignes.length)
    return {
      missing: namesOf(work.failed),
      empty: namesOf(empty),
      unassigned: unassigned.map(({ name }) => name),
    }
  }
  return { saveinstance, givenTasks }
}

const namesOf = (outcomes: readonly { item: DayRow }[]) => outcomes.map(({ item }) => item.name)
