import { $tenant } from '@/frame/requests/http'
import { currentOrigin, type Origin } from '@/frame/session/origin'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { isClosed, type Occurrence } from './occurrence'
import type { Work } from './work'

/** Loads a person's tasks and subtasks, open and closed. Without `since`, returns all ever assigned. */
export const workOf = async (
  person: Id,
  { entity }: Pick<Origin, 'entity'> = currentOrigin(),
  since = 'noDate',
  /** Timeout in milliseconds, if it should be shorter than usual. */
  timeout?: number,
) =>
  listOf<Occurrence>(
    await $tenant.get(path`tasks_assigned/${person}/show/${since}`, {
      params: { entity_id: entity },
      timeout,
    }),
  )

/** Returns a filter for the occurrences of a task or subtask. For a task, it leaves out its subtasks. */
export const isOf =
  ({ task, subtask }: { task: Id; subtask?: Id | null }) =>
  ({ checklist_tasks_id, checklist_subtasks_id }: Occurrence) =>
    sameId(checklist_tasks_id, task) && sameId(checklist_subtasks_id, subtask)

/** Loads a person's open occurrences of a task or subtask. */
export const openWorkOf = async (
  person: Id,
  work: Pick<Work, 'task' | 'subtask'>,
  origin = currentOrigin(),
) => (await workOf(person, origin)).filter((row) => isOf(work)(row) && !isClosed(row.status))
