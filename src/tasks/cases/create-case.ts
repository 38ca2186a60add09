import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { createOnce } from '@/kit/requests/create-once'
import { wasRejected } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { reasonOf, ExplainedError } from '@/kit/requests/save-failure'
import { answerOr } from '@/kit/requests/shared-record'
import { sameId, sameValues, toIds, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { ReportingPerson } from '@/late-work/escalation/escalation-rows'
import { readSetUp } from '@/late-work/escalation/scenario'
import { clearCaseAlerts } from '../plan/clear-alerts'
import { tiggerinstancebasedtask, type CaseEscalation } from './case-escalation'
import {
  countText,
  expectFresh,
  inactivateCase,
  isFresh,
  isTaskOf,
  readCases,
  readCreatedTasks,
  storedRow,
  type CaseDraft,
  type CaseRow,
  type CreatedTask,
} from './case-records'

interface Surroundings {
  checklist: Id
  /** The case that the new one replaces. */
  replaces?: Id
  escalation: CaseEscalation | null
  users: readonly ReportingPerson[]
  /** Whether to create all tasks in one request, and notify everyone by email. */
  together: boolean
}

/** Returns the fields of a task that can change between two attempts to save the case. */
const changing = ({ assignes, expected_date, expected_time }: CreatedTask | CaseRow) => ({
  assignes,
  expected_date,
  expected_time,
})

/**
 * Returns the function that starts a case with all its tasks. Calling it again after a failure resumes with
 * the latest entries and creates nothing twice.
 */
export function caseCreation({ checklist, replaces, escalation, users, together }: Surroundings) {
  let isReplaced = replaces === undefined
  /** Whether the case is only partly saved, or the old one is gone and the new one incomplete. */
  let isHalfStored = false

  /** The alerts that were last saved for each task. Null if it is unknown whether they were saved. */
  const alerts = new Map<string, Promise<string | null | undefined>>()

  /** Saves the alerts of a task in the background. If they fail or change, the next save sends them again. */
  async function alert(
    row: CaseRow,
    instance: Id,
    draft: CaseDraft,
    former?: Promise<string | null | undefined>,
  ) {
    const known = await former
    const content = fingerprint([changing(row), draft])
    if (known === content || (known === undefined && row.assignes.length === 0)) return known
    try {
      if (known !== undefined) await clearCaseAlerts(row, instance)
      const scope = { checklist, instance, draft, escalation, users, exemptsSubtasks: !together }
      await tiggerinstancebasedtask(row, scope)
      return content
    } catch (error) {
      logFailure('Escalations of a case', error)
      return null
    }
  }

  function alertAll(rows: readonly CaseRow[], instance: Id, { start_date, particulars }: CaseDraft) {
    if (!escalation) return
    for (const row of rows) {
      const key = `${row.task} ${row.subtask}`
      alerts.set(key, alert(row, instance, { start_date, particulars }, alerts.get(key)))
    }
  }

  const create = createOnce({
    find: async (draft: CaseDraft) =>
      (await readCases(checklist)).filter(
        (found) =>
          isFresh(found) &&
          countText(found.total_record) === '0' &&
          sameValues(found, draft, 'start_date', 'particulars'),
      ),
    // A case without tasks is an unfinished attempt and can be continued, whoever started it.
    known: () => [],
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

  async function createTask(row: CaseRow, instance: Id) {
    const { checklist_subtasks_id, ...task } = storedRow(row, instance, checklist)
    const casebased_task = row.subtask === null ? task : { ...task, checklist_subtasks_id }
    await $tenant.post('casebased_tasks', { casebased_task })
  }

  async function createTogether(rows: readonly CaseRow[], instance: Id) {
    const casebased_task = rows.map((row) => storedRow(row, instance, checklist))
    return listOf<CreatedTask>(await $tenant.post('casebased_tasks_multiple_insert', { casebased_task }))
  }

  let isBegun = false

  /** Creates the missing tasks, and updates those from an earlier attempt that have changed. */
  async function storeTasks(rows: readonly CaseRow[], instance: Id) {
    const there = isBegun ? await readCreatedTasks(instance) : []
    isBegun = true
    const missing: CaseRow[] = []
    for (const row of rows) {
      const stored = there.find(isTaskOf(row))
      if (!stored) missing.push(row)
      else if (fingerprint(changing(stored)) !== fingerprint(changing(row)))
        await $tenant.put(path`casebased_tasks/${stored.id}`, { casebased_task: changing(row) })
    }
    if (together) {
      const created = missing.length ? await createTogether(missing, instance) : []
      void mailPeople(there.length ? await readCreatedTasks(instance) : created, checklist)
    }
    // Create the tasks one by one: they are shown, and moved by a late one, in the order of their creation.
    else for (const row of missing) await createTask(row, instance)
  }

  async function removeOldCase(id: Id) {
    await expectFresh(id, checklist, isHalfStored)
    try {
      await inactivateCase(id)
      isReplaced = true
    } catch (error) {
      // Without a response, the old case may or may not be gone.
      isHalfStored ||= !wasRejected(error)
      throw error
    }
  }

  async function save(draft: CaseDraft, rows: readonly CaseRow[]): Promise<void> {
    if (!isReplaced) await removeOldCase(replaces!)
    isHalfStored ||= replaces !== undefined
    try {
      const { id: instance } = await create(draft)
      isHalfStored = true
      alertAll(rows, instance, draft)
      await storeTasks(rows, instance)
      isHalfStored = false
    } catch (error) {
      if (replaces === undefined) throw error
      throw new ExplainedError(
        `The old case has been removed, but the new one is not complete. ${reasonOf(error)}`,
      )
    }
  }
  return Object.assign(save, { isHalfStored: () => isHalfStored })
}

/** Sends the emails in the background, unless they are switched off. */
async function mailPeople(tasks: readonly CreatedTask[], checklist: Id) {
  const setUp = await answerOr(null, () => readSetUp('ES004'))
  if (setUp && !isOn(setUp.mail_config)) return
  const exempt = toIds(setUp?.users)
  for (const { id, assignes } of tasks) {
    for (const user_id of assignes ?? []) {
      if (exempt.some((one) => sameId(one, user_id))) continue
      const params = {
        chckid: checklist,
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
}
