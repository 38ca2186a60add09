import { $tenant } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { isBlank, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import type { DayRow } from './day-rows'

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

/** Cases with particulars have been begun elsewhere, with tasks of their own. */
const readDayCases = async (checklist: Id) =>
  listOf<StoredCase>(await $tenant.get(path`case_instance/${checklist}/instance`)).filter(
    ({ active, particulars }) => !isOff(active) && isBlank(particulars),
  )

/** The only case of a checklist that goes by day numbers. */
export const readDayCase = async (checklist: Id): Promise<DayCase | undefined> =>
  (await readDayCases(checklist))[0]

/**
 * Writes the case, then its tasks, then the work of everybody. Answers what is missing; saving again then hands out only
 * what people have not got yet.
 */
export function dayCaseSaver(checklist: Id) {
  const body = ({ description, start_date, start_time }: DayCase) => ({
    instance: { checklist_id: checklist, description, start_date, start_time },
  })
  const change = ({ id }: { id: Id }, instance: DayCase) =>
    $tenant.put(path`case_instance/${id}`, body(instance))
  const create = createOnce({
    find: () => readDayCases(checklist),
    // There is only one, whoever has begun it.
    known: () => [],
    create: async (instance: DayCase) =>
      (await $tenant.post<{ data: { id: Id } }>('case_instance/', body(instance))).data.data,
    change,
  })
  const handedOut = new Set<string>()

  return async function saveinstance(instance: DayCase, rows: readonly DayRow[]): Promise<string[]> {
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
    if (tasks.failed.length) return tasks.failed.map(({ item }) => item.name)
    const work = await sendAll(rows, (row) => create_assigned_tasks(row, handedOut))
    return work.failed.map(({ item }) => item.name)
  }
}

/** One piece of work for each person, or for each person and subtask. */
async function create_assigned_tasks(row: DayRow, handedOut: Set<string>) {
  const { task_id, assignes, noof_minutes, start_date, start_time, day_no } = row
  const subtasks = row.hasSubtasks
    ? listOf<{ id: Id }>(await $tenant.get(path`/chcklist_subtasks/${task_id}/subtasks?active=true`))
    : [null]
  const pieces = subtasks
    .flatMap((subtask) => assignes.map((users_id) => ({ users_id, subtask })))
    .map((piece) => ({ ...piece, key: `${task_id} ${piece.subtask?.id} ${piece.users_id}` }))
    .filter(({ key }) => !handedOut.has(key))

  const { failed } = await sendAll(pieces, async ({ users_id, subtask, key }) => {
    const assigned__tasks = {
      users_id,
      noof_minutes,
      start_date,
      start_time,
      day_no,
      checklist_tasks_id: task_id,
      ...(subtask && { checklist_subtasks_id: subtask.id }),
      // My Tasks lists and closes work by the kind of its plan; this one has a single date.
      frequency: 'Custom Date',
    }
    await $tenant.post('assigned_tasks', { assigned__tasks })
    handedOut.add(key)
  })
  if (failed[0]) throw failed[0].error
}
