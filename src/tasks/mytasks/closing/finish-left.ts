import { currentOrigin } from '@/frame/session/origin'
import { global_push_toast } from '@/kit/messages/toast'
import { noneIfMissing } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sameId } from '@/kit/values/ids'
import { isOff, isOn } from '@/kit/values/switches'
import { readSetUp } from '@/late-work/escalation/scenario'
import { isClosed, type Occurrence } from '../../plan/occurrence'
import { missedSince } from '../../plan/succession/fast-forward'
import { isOf, workOf } from '../../plan/work-of'
import { daysOffOfHolder, readSurroundings, type Surroundings } from '../items/surroundings'
import type { TaskItem } from '../items/task-item'
import { readDefinition, type Definition } from './definition'
import { escalateNext } from './follow-up'
import { postMissed } from './post-missed'
import { followingWork, momentOf, nextDateText, nextPoster, type NewOccurrence } from './post-next'
import { forgetUnfinished, leftUnfinished, type Unfinished } from './unfinished'

let isAtWork = false

/** Creates the next dates that an earlier page could not create. Returns whether there is new work. */
export async function finishLeft(): Promise<boolean> {
  if (isAtWork) return false
  isAtWork = true
  const around = await readSurroundings()
  let isNew = false
  for (const work of leftUnfinished())
    try {
      isNew = (await finish(work, around)) || isNew
    } catch (error) {
      // It is retried the next time the lists are loaded.
      logFailure('Unfinished work', error)
    }
  isAtWork = false
  return isNew
}

async function finish(work: Unfinished, around: Surroundings) {
  const rows = await noneIfMissing(workOf(work.users_id, currentOrigin(), work.start_date))
  const stored = rows.find(({ id }) => sameId(id, work.id))
  // The work was neither closed nor handed over, or not yet.
  if (stored && !isClosed(stored.status)) return false
  const isElsewhere = (stored?.status ?? 'reassigned') !== work.left
  const definition = await readDefinition(work)
  const ofTask = rows.filter(isOf({ task: work.task_id, subtask: work.subtask_id }))
  const make = work.settled ? makeMissed : makeNext
  // A subtask stays active when its task is deleted, but has no further dates.
  const isDeleted = ofTask.some(({ task_active }) => isOff(task_active))
  const next = isElsewhere || isDeleted ? null : await make(work, definition, ofTask, around)
  forgetUnfinished(work)
  if (!next) return false
  const what = work.left === 'reassigned' ? 'handed over' : 'closed'
  global_push_toast('success', `${definition.name} was ${what}. ${nextDateText(next)}`)
  return true
}

type Making = (
  work: Unfinished,
  definition: Definition,
  rows: readonly Occurrence[],
  around: Surroundings,
) => Promise<Omit<NewOccurrence, 'tbl_kpi_additions_id'> | null>

/** Creates the date after the one that was closed or handed over, unless the task has continued since. */
const makeNext: Making = async (work, definition, rows, around) => {
  if (rows.some((row) => momentOf(row) > momentOf(work))) return null
  const due = followingWork(work as unknown as TaskItem, definition, daysOffOfHolder(around, work.users_id))
  const next = due && (await nextPoster()(due))
  if (!next) return null
  await readSetUp('ES001')
    .then((setUp) => escalateNext(next, work, around.users, { setUp }))
    .catch((error) => logFailure('Escalations', error))
  return next
}

/** Creates everything that was missed, and the date after it. */
const makeMissed: Making = async (work, definition, rows, { users, daysOff }) => {
  const { range, closing } = work.settled!
  const missed = isOn(definition.active) && missedSince(work, definition, range, daysOff)
  if (!missed) return null
  const { closed, open } = missed
  const hasGoneOn = open && rows.some(({ start_date }) => start_date > open.start_date)
  return postMissed(work, { closed, open: hasGoneOn ? null : open }, closing, users)
}
