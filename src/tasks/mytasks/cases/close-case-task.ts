import { attemptSaved, firstAttempt } from '@/frame/requests/first-attempt'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runChain } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ifFound } from '@/kit/requests/rejections'
import { FinalError } from '@/kit/requests/save-failure'
import { answerOr, refreshed, stillListed } from '@/kit/requests/shared-record'
import { isBlank, sameId } from '@/kit/values/ids'
import { moveCaseAlerts } from '../../cases/case-escalation'
import { readCaseRows, type CaseTaskRow } from '../../cases/case-rows'
import { clearCaseAlerts } from '../../plan/clear-alerts'
import { notesStored } from '../items/notes'
import type { CaseItem } from '../items/work-lists'
import { readSlabs } from '../read-slabs'
import { getDifference, scoreOf, type Slab } from '../slab-score'
import { moveNextTasks } from './move-next'

export const nameOfCaseTask = ({ subtask_name, task_name, checklist_subtasks_id }: CaseItem) =>
  (!isBlank(checklist_subtasks_id) && subtask_name) || task_name

/** Whether the task is closed, according to the tasks of its case. If they are unknown, the list decides. */
const isClosedIn = (rows: readonly CaseTaskRow[] | undefined, item: CaseItem) =>
  (rows ? rows.find(({ id }) => sameId(id, item.id))?.status : item.status) === 'completed'

/**
 * Throws if the task is no longer in the user's list. The next reload removes it from the screen, so the
 * message repeats the comment that the user has typed.
 */
const expectListed = (item: CaseItem) =>
  refreshed(item, () =>
    stillListed(
      async () => {
        const params = {
          user_id: session.text('USER_ID'),
          status: ['assigned'],
          from_date: 'fromDate',
          entity_id: session.text('ENTITY_ID'),
        }
        return listOf<CaseItem>(await $tenant.get('/get_casebased_for_showlist', { params }))
      },
      item,
      `Its case has been replaced, or it is now with someone else.${item.remarks ? ` Your comment: ${item.remarks}` : ''}`,
    ),
  )

interface Events {
  begins?(): unknown
  /** Called when everything is saved. */
  ended(): unknown
  /** Called if someone else has already closed the task. */
  gone?(): unknown
}

/** Closes a task of a case. Returns whether that succeeded. */
export function closeCaseTask(
  given: CaseItem,
  completed_form_data: unknown,
  { begins, ended, gone }: Events,
): Promise<boolean> {
  const item = { ...given }
  const { id, casebased_id, checklist_id, checklist_tasks_id, checklist_subtasks_id } = item
  const name = nameOfCaseTask(item)
  const address = path`casebased_tasks/${id}`
  const at = firstAttempt(address)
  const delay = getDifference(item.expected_date, item.expected_time, at)
  const readRows = () => answerOr(undefined, () => readCaseRows(casebased_id))
  /** The tasks of the case before this one was closed. */
  let before: CaseTaskRow[] | undefined
  let slabs: Slab[] = []
  const notClosed = `${name} was not closed.`
  return runChain(
    [
      {
        failure: notClosed,
        async run() {
          const listed = expectListed(item)
          const scores = readSlabs(checklist_id, { entity_id: session.text('ENTITY_ID') })
          // If the task is already closed, that is the reason to show.
          for (const request of [listed, scores]) request.catch(() => undefined)
          before = await readRows()
          if (isClosedIn(before, item)) {
            gone?.()
            throw new FinalError('It has already been closed.')
          }
          await listed
          slabs = await scores
          begins?.()
        },
      },
      {
        failure: notClosed,
        run: () =>
          clearCaseAlerts({ task: checklist_tasks_id, subtask: checklist_subtasks_id }, casebased_id),
      },
      {
        failure: notClosed,
        isStored: async () => isClosedIn(await readRows(), item),
        async run() {
          await $tenant.put(address, {
            casebased_task: {
              remarks: given.remarks,
              completion_date: at,
              status: 'completed',
              file_details: given.file_details,
              completed_form_data,
              users_id: session.text('USER_ID'),
              ...scoreOf(slabs, delay),
            },
          })
        },
      },
      {
        failure: `${name} is closed.`,
        run() {
          attemptSaved(address)
          notesStored(given)
        },
      },
      {
        failure: `${name} is closed, but its case does not show it yet.`,
        // The response is empty, which the server may also say with a 404.
        run: () => ifFound($tenant.get('updated_by_casebasedtask', { params: { casebased_id } })),
      },
      {
        failure: `${name} is closed, but the tasks that waited for it are still expected on their old dates.`,
        async run() {
          const minutes = Math.trunc((delay ?? 0) * 24 * 60)
          if (minutes <= 0 || !before) return
          const moved = await moveNextTasks(casebased_id, before, minutes)
          const draft = { start_date: item.case_initial_date, particulars: item.case_particulars_name }
          void moveCaseAlerts(moved, { checklist: checklist_id, instance: casebased_id, draft })
        },
      },
      { failure: `${name} is closed.`, run: ended },
    ],
    address,
  )
}
