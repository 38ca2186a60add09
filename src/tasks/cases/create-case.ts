import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { alike, sameId, type Id } from '@/kit/values/ids'
import type { ReportingPerson } from '../escalation/escalation-rows'
import { clearEscalation, tiggerinstancebasedtask, type CaseEscalation } from './case-escalation'
import {
  countText,
  isFresh,
  storedRow,
  type CaseDraft,
  type CaseInstance,
  type CaseRow,
} from './case-records'

interface CreatedTask {
  id: Id
  assignes: Id[] | null
  checklist_case_id: Id
  checklist_tasks_id: Id
  checklist_subtasks_id: Id | null
}

interface Surroundings {
  checklist: Id
  /** The case in whose place the new one comes. */
  replaces?: Id
  escalation: CaseEscalation | null
  users: readonly ReportingPerson[]
  /** All tasks go in one request, and everybody hears of the work by mail; otherwise a request for each. */
  together: boolean
}

export const inactivateCase = (id: Id) => $tenant.put(path`/case_instance/${id}/inactivate`, {})

export const readCases = async (checklist: Id, params: object = {}) =>
  listOf<CaseInstance>(await $tenant.get(path`case_instance/${checklist}/instance?active=true`, { params }))

/**
 * Starts a case with all its tasks. Saving again after a failure goes on where it stood: no second case, no second task
 * and no second alert comes of it.
 */
export function caseCreation({ checklist, replaces, escalation, users, together }: Surroundings) {
  let isReplaced = replaces === undefined
  const alerted = new Set<string>()
  /** Alerts whose storing has failed, as far as is known. */
  const unsure = new Set<string>()
  const keyOf = ({ task, subtask }: CaseRow) => `${task} ${subtask}`

  /** Nobody waits for the alerts; those that have failed are sent anew when the case is saved again. */
  async function alert(row: CaseRow, instance: Id, draft: CaseDraft) {
    const key = keyOf(row)
    if (row.assignes.length === 0 || alerted.has(key)) return
    alerted.add(key)
    try {
      if (unsure.has(key)) await clearEscalation(instance, row.task, row.subtask)
      const scope = { checklist, instance, draft, escalation, users, exemptsSubtasks: !together }
      await tiggerinstancebasedtask(row, scope)
    } catch (error) {
      logFailure('Escalations of a case', error)
      alerted.delete(key)
      unsure.add(key)
    }
  }

  const create = createOnce({
    // A case without any task has been begun and not gone on with.
    find: async (draft: CaseDraft) =>
      (await readCases(checklist)).filter(
        (found) =>
          isFresh(found) &&
          countText(found.total_record) === '0' &&
          alike(found, draft, 'start_date', 'particulars'),
      ),
    async create({ start_date, particulars }) {
      const instance = {
        checklist_id: checklist,
        checklist_case_id: checklist,
        particulars,
        start_date,
        entity: session.text('ENTITY_ID'),
      }
      return (await $tenant.post<{ data: { id: Id } }>('case_instance', { instance })).data.data
    },
    change: ({ id }, { start_date, particulars }) =>
      $tenant.put(path`case_instance/${id}`, { instance: { start_date, particulars } }),
  })

  const readTasks = async (instance: Id) =>
    listOf<CreatedTask>(await $tenant.get(path`casebased_tasks/${instance}/casebse_id?active=true`))

  async function createTasks(rows: readonly CaseRow[], instance: Id, mayBeThere: boolean) {
    const there = mayBeThere ? await readTasks(instance) : []
    const missing = rows.filter(
      ({ task, subtask }) =>
        !there.some(
          (row) => sameId(row.checklist_tasks_id, task) && sameId(row.checklist_subtasks_id ?? null, subtask),
        ),
    )
    if (missing.length === 0) return there
    if (together) {
      const casebased_task = missing.map((row) => storedRow(row, instance, checklist))
      const answer = await $tenant.post('casebased_tasks_multiple_insert', { casebased_task })
      return [...there, ...listOf<CreatedTask>(answer)]
    }
    const send = (row: CaseRow) => {
      const { checklist_subtasks_id, ...task } = storedRow(row, instance, checklist)
      const casebased_task = row.subtask === null ? task : { ...task, checklist_subtasks_id }
      return $tenant.post('casebased_tasks', { casebased_task })
    }
    // The tasks of a case are shown, and moved when one is late, in the order in which they were stored.
    const { failed } = await sendAll(missing, send, { atOnce: 1 })
    if (failed[0]) throw failed[0].error
    return []
  }

  let isBegun = false
  return async function save(draft: CaseDraft, rows: readonly CaseRow[]): Promise<void> {
    if (!isReplaced) await inactivateCase(replaces!)
    isReplaced = true
    const { id: instance } = await create(draft)
    for (const row of rows) void alert(row, instance, draft)
    const mayBeThere = isBegun
    isBegun = true
    const created = rows.length ? await createTasks(rows, instance, mayBeThere) : []
    if (together) for (const task of created) mailPeople(task)
  }
}

/** Nobody waits for the mails. */
function mailPeople({ id, assignes, checklist_case_id }: CreatedTask) {
  for (const user_id of assignes ?? []) {
    const params = {
      chckid: checklist_case_id,
      user_id,
      last_id: id,
      flags: 'Case',
      loggedid: session.text('USER_ID'),
    }
    $tenant
      .get('send_mail_assign_tasks/mail', { params })
      .catch((error) => logFailure('Mail about a case', error))
  }
}
