import { pageClient } from '@/frame/http'
import { session } from '@/frame/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { utcToday } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { copySteps } from '@/tasks/templates/copy-steps'
import type { Adoption, Marked } from '../cards/marks'
import type { StoredPart, StoredTask } from '../tasks/parts'
import type { ChecklistTemplate } from '../template'
import { checklistBody } from './bodies'
import { partsCopy, subtasksOfCopies, subtasksOfTask, taskCopies, type TaskCopy } from './copy-parts'

/** A checklist that is taken over, or brought up to date; `run` goes on where it has failed. */
export interface ChecklistCopy {
  run: () => Promise<unknown>
  takeBack: () => Promise<unknown>
}

/** The tenant's checklists out of the library. */
const readAdoptions = async (client: ReturnType<typeof pageClient>) =>
  listOf<Adoption & { adopted_mstr_checklist_id: Id }>(
    await client.get(path`tapi/chcklistadopt?entity_id=${session.text('ENTITY_ID')}`),
    'template_id',
  )

/** A page can be old: a tenant has each checklist of the library once. */
export function refuseSecond(adoptions: readonly Adoption[], { id }: ChecklistTemplate) {
  if (adoptions.some(({ template_id }) => sameId(template_id, id)))
    throw new FinalError('A colleague has adopted this checklist meanwhile.')
}

/** Takes over a template that the tenant does not have yet, with all that is in use of it. */
export function firstAdoption(template: ChecklistTemplate): ChecklistCopy {
  const client = pageClient()
  let checklist: Id | undefined
  let stored: StoredTask[]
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
      async () => {
        stored = listOf(await client.get(`api/${path`task_template/${template.id}/tasks`}`))
        tasks = taskCopies(stored)
      },
      async () => refuseSecond(await readAdoptions(client), template),
      async () => {
        const adopter = { user: session.text('USER_ID'), entity: session.text('ENTITY_ID') }
        checklist = (await create(checklistBody(template, adopter, utcToday()))).id
      },
      () => copy.tasks(tasks),
      () => (subtasks = subtasksOfCopies(tasks)),
      () => copy.subtasks(subtasks),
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
  let behind: { id: Id; vr_subtask_template: StoredPart[] | null }[]
  let isStored = false

  const record = (level: 'task_lvl' | 'sub_task_lvl', more: object) =>
    client.get(`tapi/update_with_mastr_${level}_maxid`, { params: { mstr_checklist_id, ...more } })
  const adopted_version = template.version

  return copySteps(client, {
    steps: [
      async () =>
        (tasks = taskCopies(listOf(await client.get('tapi/adopted_mstr_with_maxid_task_lvl', question)))),
      // Before the new tasks are there, all that is behind are those that the tenant has already.
      async () => (behind = listOf(await client.get('tapi/adopted_mstr_with_maxid_sub_task_lvl', question))),
      () => copy.tasks(tasks),
      () =>
        (subtasks = [
          ...subtasksOfCopies(tasks),
          ...behind.flatMap(({ id, vr_subtask_template }) => subtasksOfTask(id, vr_subtask_template ?? [])),
        ]),
      () => copy.subtasks(subtasks),
      () => (isStored = true),
      ...recordings(),
    ],
    // What is complete stays; only its version is not recorded yet.
    takeBack: async () => {
      if (!isStored) await copy.takeBack()
    },
  })

  function recordings() {
    const recorded = new Set<Id>()
    return [
      async () => {
        for (const { id, vr_subtask_template } of behind) {
          if (recorded.has(id) || !vr_subtask_template?.length) continue
          const max_subtask_id = Math.max(...vr_subtask_template.map((subtask) => Number(subtask.id)))
          await record('sub_task_lvl', { task_id: id, max_subtask_id })
          recorded.add(id)
        }
      },
      () =>
        tasks.length
          ? record('task_lvl', { max_task_id: tasks[0]!.highest, adopted_version })
          : record('sub_task_lvl', { adopted_version }),
    ]
  }
}
