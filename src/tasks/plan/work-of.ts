import { $tenant } from '@/frame/requests/http'
import { currentOrigin, type Origin } from '@/frame/session/origin'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { isClosed, type Occurrence } from './occurrence'
import type { Work } from './work'

/** All tasks and subtasks that one person has got since a day, open and closed; else whatever their dates. */
export const workOf = async (
  person: Id,
  { entity }: Pick<Origin, 'entity'> = currentOrigin(),
  since = 'noDate',
  /** After how many milliseconds it is given up, where that is sooner than usual. */
  timeout?: number,
) =>
  listOf<Occurrence>(
    await $tenant.get(path`tasks_assigned/${person}/show/${since}`, {
      params: { entity_id: entity },
      timeout,
    }),
  )

/** Tells what people have got of a task or subtask; its subtasks are not the task's own work. */
export const isOf =
  ({ task, subtask }: { task: Id; subtask?: Id | null }) =>
  ({ checklist_tasks_id, checklist_subtasks_id }: Occurrence) =>
    sameId(checklist_tasks_id, task) && sameId(checklist_subtasks_id, subtask)

/** What one person still has to do of a task or subtask. */
export const openWorkOf = async (
  person: Id,
  work: Pick<Work, 'task' | 'subtask'>,
  origin = currentOrigin(),
) => (await workOf(person, origin)).filter((row) => isOf(work)(row) && !isClosed(row.status))
