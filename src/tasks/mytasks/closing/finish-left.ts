import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sameId } from '@/kit/values/ids'
import { isClosed } from '../items/stored-work'
import { readSurroundings, type Surroundings } from '../items/surroundings'
import type { Occurrence, TaskItem } from '../items/task-item'
import { readDefinition } from './definition'
import { escalateNext } from './follow-up'
import { followingWork, nextDateText, nextPoster } from './post-next'
import { forgetUnfinished, leftUnfinished, type Unfinished } from './unfinished'

let isAtWork = false

/** Makes the next dates that an earlier page could not make any more; answers whether there is new work. */
export async function finishLeft(): Promise<boolean> {
  if (isAtWork) return false
  isAtWork = true
  const around = await readSurroundings()
  let isNew = false
  for (const work of leftUnfinished())
    try {
      isNew = (await finish(work, around)) || isNew
    } catch (error) {
      // It is tried again with the next reading of the lists.
      logFailure('Unfinished work', error)
    }
  isAtWork = false
  return isNew
}

async function finish(work: Unfinished, { users, daysOff }: Surroundings) {
  const answer = await $tenant.get(path`tasks_assigned/${work.users_id}/show/${work.start_date}`, {
    params: { entity_id: session.text('ENTITY_ID') },
  })
  const rows = listOf<Occurrence>(answer)
  const stored = rows.find(({ id }) => sameId(id, work.id))
  // It was not stored, or not yet.
  if (stored && !isClosed(stored.status)) return false
  const isElsewhere = (stored?.status ?? 'reassigned') !== work.left
  const hasGoneOn = rows.some((row) => isSameTask(row, work) && momentOf(row) > momentOf(work))
  const definition = await readDefinition(work)
  const next =
    isElsewhere || hasGoneOn ? null : followingWork(work as unknown as TaskItem, definition, daysOff)
  if (next) await nextPoster()(next)
  forgetUnfinished(work)
  if (!next) return false
  const what = work.left === 'reassigned' ? 'handed over' : 'closed'
  global_push_toast('success', `${definition.name} was ${what}. ${nextDateText(next)}`)
  await escalateNext(next, work, users).catch((error) => logFailure('Escalations', error))
  return true
}

const isSameTask = (row: Occurrence, { task_id, subtask_id }: Unfinished) =>
  sameId(row.checklist_tasks_id, task_id) && sameId(row.checklist_subtasks_id, subtask_id)

const momentOf = ({ start_date, start_time }: Pick<Occurrence, 'start_date' | 'start_time'>) =>
  `${start_date} ${start_time ?? ''}`
