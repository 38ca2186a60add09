import type { AxiosInstance } from 'axios'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { rowService } from '@/kit/requests/row-service'
import { sendEach } from '@/kit/requests/send-all'
import { rowWriter, type WrittenRow } from '@/kit/requests/row-writer'
import type { Id } from '@/kit/values/ids'
import type { StoredPart, StoredTask } from '../tasks/parts'
import { activeOf, highestId, subtaskBody, taskBody } from './bodies'

interface Copied<Part> {
  /** None until the copy is stored. */
  id: Id | null
  name: string | null
  description: string | null
  template: Part
  highest: Id
}

export type TaskCopy = Copied<StoredTask>

interface SubtaskCopy extends Copied<StoredPart> {
  /** The tenant's task to which it belongs. */
  task: Id
  /** The task has had no subtasks until now. */
  isFirst: boolean
}

const copies = <Part extends StoredPart>(parts: readonly Part[]): Copied<Part>[] =>
  parts.map((template) => ({
    id: null,
    name: template.name,
    description: template.description,
    template,
    highest: highestId(parts),
  }))

export const taskCopies = (tasks: readonly StoredTask[]): TaskCopy[] => copies(activeOf(tasks))

/** The subtasks of copied tasks, once these are stored. */
export const subtasksOfCopies = (tasks: readonly TaskCopy[]): SubtaskCopy[] =>
  tasks.flatMap(({ id, template }) =>
    copies(activeOf(template.subtask_template)).map((copy) => ({ ...copy, task: id!, isFirst: false })),
  )

/** New subtasks of a task that the tenant has already. */
export const subtasksOfTask = (task: Id, subtasks: readonly StoredPart[]): SubtaskCopy[] =>
  copies(subtasks).map((copy) => ({ ...copy, task, isFirst: true }))

/** Writes tasks and subtasks of a template into a checklist of the tenant, with their entries in the list of all forms. */
export function partsCopy(client: AxiosInstance, checklist: () => Id) {
  const service = rowService(client, 'tapi/')
  const adopter = { user: session.text('USER_ID'), entity: session.text('ENTITY_ID') }

  const forms = new Map<Copied<StoredPart>, () => Promise<unknown>>()

  /** A part with a form stands in the list of forms, once. */
  async function enterForm(copy: Copied<StoredPart>, place: { task: Id; subtask?: Id }) {
    const { form_name } = copy.template
    if (!form_name) return
    const level = place.subtask === undefined ? '/task_level' : path`/${place.subtask}/subtask_level`
    const create = createOnce({
      known: () => [],
      async find() {
        const address = path`form_maintenance_get/${checklist()}/${place.task}` + level
        return listOrNone<{ id: Id }>(await client.get(`tapi/${address}`))
      },
      create: async (form_maintenance: object) => ({
        id: await service.create('form_maintenance', { form_maintenance }),
      }),
    })
    const enter =
      forms.get(copy) ??
      (() =>
        create({
          form_name,
          checklist_id: checklist(),
          checklist_tasks_id: place.task,
          ...(place.subtask !== undefined && { checklist_subtasks_id: place.subtask }),
          created_by: adopter.user,
          entity: adopter.entity,
        }))
    forms.set(copy, enter)
    await enter()
  }

  const tasks = rowWriter(service, {
    table: 'chcklist_tasks',
    wrapper: 'chcklist_tasks',
    inOrder: true,
    bodyOf: ({ template, highest }: TaskCopy) => taskBody(template, checklist(), adopter, highest),
    listOf: ({ checklist_id }) => path`chcklist_tasks/${checklist_id}/tasks?active=true`,
    follow: (copy) => enterForm(copy, { task: copy.id! }),
  })

  const subtasks = rowWriter(service, {
    table: 'chcklist_subtasks',
    wrapper: 'chcklist_sub_tasks',
    inOrder: true,
    bodyOf: ({ template, task, highest }: SubtaskCopy) => subtaskBody(template, task, adopter, highest),
    listOf: ({ checklist_tasks_id }) => path`chcklist_subtasks/${checklist_tasks_id}/subtasks?active=true`,
    async follow(copy) {
      // The task is planned by its subtasks from now on.
      const mark = { default_frequency: 1, ...(copy.isFirst && { subtask_status: true }) }
      await service.put(path`chcklist_tasks/${copy.task}`, { chcklist_tasks: mark })
      await enterForm(copy, { task: copy.task, subtask: copy.id! })
    },
  })

  let taskRows: readonly TaskCopy[] = []
  let subtaskRows: readonly SubtaskCopy[] = []
  /** Their templates count as not copied, also where the highest one is found among all rows. */
  const disown = (copies: readonly WrittenRow[], table: string, fields: object) =>
    sendEach(
      copies.filter(({ id }) => id),
      ({ id }) => service.put(path`${table}/${id}`, fields),
    )

  return {
    tasks: (rows: readonly TaskCopy[]) => tasks.save((taskRows = rows)),
    subtasks: (rows: readonly SubtaskCopy[]) => subtasks.save((subtaskRows = rows)),
    /** Takes back everything that it has written, so that another update brings it again. */
    async takeBack() {
      await subtasks.save([])
      await tasks.save([])
      await disown(subtaskRows, 'chcklist_subtasks', {
        chcklist_sub_tasks: { subtask_template_id: null, max_template_id: null },
      })
      await disown(taskRows, 'chcklist_tasks', {
        chcklist_tasks: { task_template_id: null, max_template_id: null },
      })
    },
  }
}
