import type { AxiosInstance } from 'axios'
import { pageClient } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf, noneIfMissing, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { utcToday } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { copySteps } from '@/tasks/templates/copy-steps'
import type { Adoption, Marked } from '../cards/marks'
import { refuseIfAdopted } from '../cards/use-templates'
import type { StoredPart, StoredTask } from '../tasks/parts'
import { versionOf, type ChecklistTemplate } from '../template'
import { activeOf, checklistBody, highestId } from './bodies'
import { partsCopy, subtasksOfCopies, subtasksOfTask, taskCopies, type TaskCopy } from './copy-parts'
import { copyFinder, missingParts, type OwnPart } from './missing-parts'

/** The adoption or update of a checklist. Calling `run` again continues where it failed. */
export interface ChecklistCopy {
  run: () => Promise<unknown>
  takeBack: () => Promise<unknown>
}

/** Loads the checklists that the current entity has adopted from the library. */
const readAdoptions = async (client: AxiosInstance) =>
  listOf<Adoption & { adopted_mstr_checklist_id: Id }>(
    await client.get(path`tapi/chcklistadopt?entity_id=${session.text('ENTITY_ID')}`),
    'template_id',
  )

/** Loads the tasks of a template, each with its subtasks. */
export const readTasks = async (client: AxiosInstance, { id }: ChecklistTemplate) =>
  listOf<StoredTask>(await client.get(`api/${path`task_template/${id}/tasks?active=true`}`))

/** Saves how far the checklist follows its template. The next update starts there. */
const recordVersion = (
  client: AxiosInstance,
  mstr_checklist_id: Id,
  max_task_id: Id,
  template: ChecklistTemplate,
) =>
  client.get('tapi/update_with_mastr_task_lvl_maxid', {
    params: { mstr_checklist_id, max_task_id, adopted_version: versionOf(template) },
  })

/** Adopts a template that the tenant does not have yet, with its active tasks and subtasks. */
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
      () => refuseIfAdopted(() => readAdoptions(client), template, 'checklist'),
      async () => {
        const adopter = { user: session.text('USER_ID'), entity: session.text('ENTITY_ID') }
        checklist = (await create(checklistBody(template, adopter, utcToday()))).id
      },
      () => copy.tasks(tasks),
      () => (subtasks = subtasksOfCopies(tasks)),
      () => copy.subtasks(subtasks),
      copy.link,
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
 * Adds to the tenant's checklist what is new in its template. The version is saved last, so that an update
 * that failed is offered again.
 */
export function versionUpdate(template: Marked<ChecklistTemplate>): ChecklistCopy {
  const client = pageClient()
  const mstr_checklist_id = template.adopted_mstr_checklist_id
  const question = { params: { mstr_checklist_id, temp_checklist_id: template.id } }
  const copy = partsCopy(client, () => mstr_checklist_id)
  const readOwn = async (address: string) => listOf<OwnPart>(await client.get(`tapi/${address}`))
  let all: StoredTask[]
  /** The tenant's tasks, including deleted ones. */
  let own: OwnPart[]
  let tasks: TaskCopy[]
  let subtasks: ReturnType<typeof subtasksOfCopies>
  /** The tenant's tasks whose templates have new subtasks, with these subtasks. */
  let behind: { id: Id; vr_subtask_template: StoredPart[] | null }[]
  let missing: typeof subtasks
  let isStored = false

  return copySteps(client, {
    steps: [
      async () => (all = activeOf(await readTasks(client, template))),
      async () => (own = await readOwn(path`chcklist_tasks/${mstr_checklist_id}/tasks`)),
      async () => {
        const request = client.get('tapi/adopted_mstr_with_maxid_task_lvl', question)
        const newer = await rowsOrNone<StoredTask>(request)
        const missing = missingParts({ newer, all }, own, 'task_template_id')
        tasks = taskCopies(missing, copyFinder(own, all, 'task_template_id'))
      },
      // Runs before the new tasks are saved, so that only existing tasks are listed.
      async () =>
        (behind = await rowsOrNone(client.get('tapi/adopted_mstr_with_maxid_sub_task_lvl', question))),
      async () => (missing = (await Promise.all(own.map(missingSubtasks))).flat()),
      () => copy.tasks(tasks),
      () => (subtasks = [...subtasksOfCopies(tasks), ...missing]),
      () => copy.subtasks(subtasks),
      copy.link,
      () => (isStored = true),
      recordSubtasks,
      // Saves the highest task id of the template, whether or not that task is new.
      () => recordVersion(client, mstr_checklist_id, highestId(all), template),
    ],
    // Once all parts are saved they stay, even if the version could not be saved.
    takeBack: async () => {
      if (!isStored) await copy.takeBack()
    },
  })

  async function missingSubtasks({ id, active, task_template_id }: OwnPart) {
    const newer = behind.find((task) => sameId(task.id, id))?.vr_subtask_template ?? []
    const template = task_template_id && all.find((task) => sameId(task.id, task_template_id))
    const subtasks = template ? activeOf(template.subtask_template) : []
    if (isOff(active) || newer.length + subtasks.length === 0) return []
    const present = await noneIfMissing(readOwn(path`chcklist_subtasks/${id}/subtasks`))
    const missing = missingParts({ newer, all: subtasks }, present, 'subtask_template_id')
    return subtasksOfTask(id, missing, copyFinder(present, subtasks, 'subtask_template_id'))
  }

  /** Saves the last subtask copied for each task. Failures are only logged: the update itself is complete. */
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
