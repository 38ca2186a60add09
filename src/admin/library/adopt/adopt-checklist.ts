import type { AxiosInstance } from 'axios'
import { pageClient } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { textsOf, type Texts } from '@/kit/requests/row-writer'
import { utcToday } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { copySteps } from '@/tasks/templates/copy-steps'
import type { Adoption, Marked } from '../cards/marks'
import { refuseSecond } from '../cards/use-templates'
import type { StoredPart, StoredTask } from '../tasks/parts'
import { versionOf, type ChecklistTemplate } from '../template'
import { checklistBody, highestId } from './bodies'
import { partsCopy, subtasksOfCopies, subtasksOfTask, taskCopies, type TaskCopy } from './copy-parts'

/** A checklist that is taken over, or brought up to date; `run` goes on where it has failed. */
export interface ChecklistCopy {
  run: () => Promise<unknown>
  takeBack: () => Promise<unknown>
}

/** The tenant's checklists out of the library. */
const readAdoptions = async (client: AxiosInstance) =>
  listOf<Adoption & { adopted_mstr_checklist_id: Id }>(
    await client.get(path`tapi/chcklistadopt?entity_id=${session.text('ENTITY_ID')}`),
    'template_id',
  )

/** The tasks of a template, each with its subtasks. */
export const readTasks = async (client: AxiosInstance, { id }: ChecklistTemplate) =>
  listOf<StoredTask>(await client.get(`api/${path`task_template/${id}/tasks?active=true`}`))

/** Says up to which task and version a checklist of the tenant has followed its template: updates begin there. */
const recordVersion = (
  client: AxiosInstance,
  mstr_checklist_id: Id,
  max_task_id: Id,
  template: ChecklistTemplate,
) =>
  client.get('tapi/update_with_mastr_task_lvl_maxid', {
    params: { mstr_checklist_id, max_task_id, adopted_version: versionOf(template) },
  })

/** Takes over a template that the tenant does not have yet, with all that is in use of it. */
export function firstAdoption(template: ChecklistTemplate): ChecklistCopy {
  const client = pageClient()
  let checklist: Id | undefined
  let tasks: TaskCopy[]
  let subtasks: ReturnType<typeof subtasksOfCopies>
  const copy = partsCopy(client, () => checklist!)

  const create = createOnce({
    known: () => [],
    find: async () =>
      (await readAdoptions(client))
        .filter(({ template_id }) => sameId(template_id, template.id))
        .map(({ adopted_mstr_checklist_id }) => ({ id: adopted_mstr_checklist_id })),
    create: async (chcklist: object) =>
      (await client.post<{ data: { id: Id } }>('tapi/chcklistmasters', { chcklist })).data.data,
  })

  return copySteps(client, {
    steps: [
      async () => (tasks = taskCopies(await readTasks(client, template))),
      () => refuseSecond(() => readAdoptions(client), template, 'checklist'),
      async () => {
        const adopter = { user: session.text('USER_ID'), entity: session.text('ENTITY_ID') }
        checklist = (await create(checklistBody(template, adopter, utcToday()))).id
      },
      () => copy.tasks(tasks),
      () => (subtasks = subtasksOfCopies(tasks)),
      () => copy.subtasks(subtasks),
      () =>
        recordVersion(client, checklist!, tasks[0]?.highest ?? 0, template).catch((error: unknown) =>
          logFailure('Record of an adoption', error),
        ),
    ],
    takeBack: async () => {
      const begun = await create.stored()
      if (begun) await client.put(`tapi/${path`chcklistmasters/${begun.id}/inactivate`}`, {})
    },
  })
}

/**
 * Brings the tenant's checklist what its template has got since. The new version is recorded once everything is there: a
 * broken update is offered again.
 */
export function versionUpdate(template: Marked<ChecklistTemplate>): ChecklistCopy {
  const client = pageClient()
  const mstr_checklist_id = template.adopted_mstr_checklist_id
  const question = { params: { mstr_checklist_id, temp_checklist_id: template.id } }
  const copy = partsCopy(client, () => mstr_checklist_id)
  let tasks: TaskCopy[]
  let subtasks: ReturnType<typeof subtasksOfCopies>
  /** Tasks that the tenant has already, with the subtasks that their templates have got since. */
  let behind: { id: Id; vr_subtask_template: StoredPart[] | null }[]
  let missing: typeof subtasks
  let isStored = false

  return copySteps(client, {
    steps: [
      async () =>
        (tasks = taskCopies(listOf(await client.get('tapi/adopted_mstr_with_maxid_task_lvl', question)))),
      // Before the new tasks are there, all that is behind are those that the tenant has already.
      async () => (behind = listOf(await client.get('tapi/adopted_mstr_with_maxid_sub_task_lvl', question))),
      async () => (missing = (await Promise.all(behind.map(missingSubtasks))).flat()),
      () => copy.tasks(tasks),
      () => (subtasks = [...subtasksOfCopies(tasks), ...missing]),
      () => copy.subtasks(subtasks),
      () => (isStored = true),
      recordSubtasks,
      async () => {
        // Without new tasks the tenant has followed up to the last one that there is.
        const last = tasks[0]?.highest ?? highestId(await readTasks(client, template))
        await recordVersion(client, mstr_checklist_id, last, template)
      },
    ],
    // What is complete stays; only its version is not recorded yet.
    takeBack: async () => {
      if (!isStored) await copy.takeBack()
    },
  })

  /** What a task lacks: an earlier update may have brought some of its new subtasks although no record of that was kept. */
  async function missingSubtasks({ id, vr_subtask_template: subtasks }: (typeof behind)[number]) {
    if (!subtasks?.length) return []
    const address = path`chcklist_subtasks/${id}/subtasks?active=true`
    const present = listOf<Texts & { subtask_template_id?: Id | null }>(await client.get(`tapi/${address}`))
    const isThere = (subtask: StoredPart) =>
      present.some((one) =>
        'subtask_template_id' in one
          ? sameId(one.subtask_template_id, subtask.id)
          : textsOf(one) === textsOf(subtask),
      )
    return subtasksOfTask(
      id,
      subtasks.filter((subtask) => !isThere(subtask)),
    )
  }

  /** Says up to which subtask each task has followed its template. The update is complete also where nobody keeps that. */
  async function recordSubtasks() {
    for (const { id, vr_subtask_template } of behind) {
      if (!vr_subtask_template?.length) continue
      const params = { mstr_checklist_id, task_id: id, max_subtask_id: highestId(vr_subtask_template) }
      await client
        .get('tapi/update_with_mastr_sub_task_lvl_maxid', { params })
        .catch((error: unknown) => logFailure('Record of adopted subtasks', error))
    }
  }
}
