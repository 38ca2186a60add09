import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { reportingChain, type Step } from '@/kit/requests/chain'
import { wasRejected } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { FinalError, ExplainedError } from '@/kit/requests/save-failure'
import { isBlank, sameId, toIds, type Id } from '@/kit/values/ids'
import type { DaysOff } from '../../plan/days-off'
import { clearTriggers, readDefinition, type Definition } from '../closing/definition'
import { followingWork, nextPoster, type NewOccurrence } from '../closing/post-next'
import { forgetUnfinished, noteUnfinished } from '../closing/unfinished'
import { hasNotes, notesStored } from '../items/notes'
import { isWithHolder, lookAgain, whyNotOpen } from '../items/stored-work'
import { isMine, nameOfItem, type TaskItem } from '../items/task-item'
import { moveAlerts } from './move-alerts'

/** Whether the work is handed over once, or together with its assignment. */
export type HandOverMode = 'only_one' | 'transfertask'

export interface HandOver {
  /** The person who gets the work. */
  to: Id | null
  departments: readonly Id[]
  mode: HandOverMode
}

interface Options {
  /** Whether the entity is sent too, as the calendar does. */
  namesEntity?: boolean
  /** Whether the next date or the assignment is updated afterwards. The tabbed list updates neither. */
  followsUp?: boolean
  /** Called if nothing was handed over because the work is closed or with someone else. */
  gone?: () => unknown
}

/** Returns the assignees and departments of a task after someone has replaced the signed-in user. */
function peopleAfter({ assignes, department_list }: Definition, to: Id, departments: readonly Id[]) {
  const user = session.text('USER_ID')
  const unique = (ids: readonly Id[]) =>
    ids.filter((id, index) => ids.findIndex((other) => sameId(other, id)) === index)
  return {
    assignes: unique([...toIds(assignes).filter((id) => !sameId(id, user) && !sameId(id, to)), to]),
    department_list: unique([...toIds(department_list), ...departments]),
  }
}

/** Hand-overs without a response. If the user hands the same work over again, these are continued. */
const unanswered = new Map<string, HandOver>()

/**
 * Returns a function that hands work over to another user, and resumes after a failure when it is called
 * again. With "only_one", the holder gets the next occurrence immediately; otherwise, the other user takes
 * over the assignment. The latest choice counts until the work has changed hands. `ended` receives the
 * holder's next occurrence.
 */
export function handOver(
  given: TaskItem,
  choice: () => HandOver,
  daysOff: DaysOff,
  ended: (next: NewOccurrence | null) => unknown,
  { namesEntity = false, followsUp = true, gone }: Options = {},
): () => Promise<boolean> {
  const item = { ...given }
  const user = session.text('USER_ID')
  const entity = session.text('ENTITY_ID')
  const name = nameOfItem(item)
  const address = path`assigned_tasks/${item.id}`
  const cameOnce = Number(item.switch_task_flags) === 1
  const isSubtask = !isBlank(item.subtask_id)
  const post = nextPoster()
  let next: NewOccurrence | null = null
  let definition: Definition

  /** The choice that was sent last. */
  let sent = unanswered.get(String(item.id))
  let isHandedOver = false
  let mayBeSaved = false
  const sends = () => (isHandedOver ? sent! : choice())
  /** Whether an attempt without a response has succeeded. The list only shows that the work is gone. */
  const hasChangedHands = (stored: Awaited<ReturnType<typeof lookAgain>>) =>
    sent !== undefined && !isWithHolder(stored, item)

  const notHandedOver = `${name} was not handed over.`
  const steps: Step<HandOver>[] = [
    {
      failure: notHandedOver,
      sends,
      async run({ to }) {
        if (isBlank(to)) throw new ExplainedError('Choose who gets it.')
        const stored = await lookAgain(item)
        // The work may have gone to the person chosen before, although the response was lost.
        if ((isHandedOver = hasChangedHands(stored))) return
        const reason = whyNotOpen(stored, item)
        if (reason) {
          gone?.()
          throw new FinalError(reason)
        }
        await $tenant.post('reassigned_tasks', {
          // The history saves these two ids in each other's field.
          reassigned_task: {
            checklist_tasks_id: item.checklist_id,
            checklist_id: item.task_id,
            checklist_subtasks_id: item.subtask_id ?? 0,
            assign_from: item.users_id,
            assign_to: to,
            created_by: user,
            entity,
          },
        })
      },
    },
    {
      get failure() {
        return mayBeSaved ? `${name} may already have been handed over.` : notHandedOver
      },
      sends,
      // After a hand-over, the user may no longer change the work, so check before sending it again.
      isStored: async () => hasChangedHands(await lookAgain(item)),
      async run(chosen) {
        if (isHandedOver) return
        sent = chosen
        unanswered.set(String(item.id), chosen)
        if (followsUp && chosen.mode === 'only_one') noteUnfinished(item, 'reassigned')
        else forgetUnfinished(item)
        const assigned__tasks = {
          status: 'reassigned',
          updated_by_id: user,
          users_id: chosen.to,
          // If the user got the work for one time only, its new holder gets no next date either.
          switch_task_flags: chosen.mode === 'only_one' || cameOnce ? 1 : 0,
          // The new holder continues with what the user has added so far.
          ...(hasNotes(given) && { remarks: given.remarks, file_details: given.file_details }),
          ...(namesEntity && { entity }),
        }
        await $tenant.put(address, { assigned__tasks }).catch((error) => {
          mayBeSaved = !wasRejected(error)
          throw error
        })
      },
    },
    {
      failure: `${name} is handed over.`,
      // From here on, the work is never handed over again, whatever fails later.
      run() {
        isHandedOver = true
        unanswered.delete(String(item.id))
        given.users_id = sent!.to!
        notesStored(given)
      },
    },
  ]

  const isForOnce = () => followsUp && sent!.mode === 'only_one'
  const isForGood = () => followsUp && sent!.mode === 'transfertask' && !cameOnce
  const whose = isMine(item) ? 'your own next date' : `the next date of ${item.user_name}`
  const noDate = `${name} is handed over, but ${whose} is missing.`
  const noChange = `${name} is handed over, but the checklist still assigns it to you.`
  const replace = async (work: TaskItem, address: string, wrapper: string) =>
    $tenant.put(address, { [wrapper]: peopleAfter(await readDefinition(work), sent!.to!, sent!.departments) })
  steps.push(
    { failure: noDate, run: async () => isForOnce() && (definition = await readDefinition(item)) },
    {
      get failure() {
        return isForOnce() ? noDate : `${name} is handed over, but its alerts have not ended yet.`
      },
      run: () => clearTriggers(item),
    },
    {
      failure: noDate,
      async run() {
        if (!isForOnce()) return
        const { active } = await readDefinition(item)
        next = followingWork(item, { ...definition, active }, daysOff)
        if (next) next = await post(next)
        forgetUnfinished(item)
      },
    },
    {
      failure: noChange,
      run: () =>
        isForGood() &&
        replace({ ...item, subtask_id: null }, path`chcklist_tasks/${item.task_id}`, 'chcklist_tasks'),
    },
    {
      failure: noChange,
      run: () =>
        isForGood() &&
        isSubtask &&
        replace(item, path`chcklist_subtasks/${item.subtask_id}`, 'chcklist_sub_tasks'),
    },
    {
      failure: `${name} is handed over.`,
      run() {
        void moveAlerts(item, sent!.to!, next)
        return ended(next)
      },
    },
  )
  return reportingChain(steps as Step[], address)
}
