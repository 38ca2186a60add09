import type { AxiosInstance } from 'axios'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { rowService } from '@/kit/requests/row-service'
import { sendEach } from '@/kit/requests/send-all'
import { rowWriter, type WrittenRow } from '@/kit/requests/row-writer'
import { sameId, type Id } from '@/kit/values/ids'
import type { StoredPart, StoredTask } from '../tasks/parts'
import { activeOf, highestId, subtaskBody, taskBody } from './bodies'

interface Copied<Part> {
  /** Null until the copy is saved. */
  id: Id | null
  name: string | null
  description: string | null
  template: Part
  highest: Id
  /** The part that the tenant already has and that this one depends on, if any. */
  awaits: Id | undefined
}

/** Finds the tenant's copy of a template part by the id of that part. */
type FindCopy = (template: Id) => Id | undefined

export type TaskCopy = Copied<StoredTask>

interface SubtaskCopy extends Copied<StoredPart> {
  /** The tenant's task that the subtask belongs to. */
  task: Id
  /** Whether saving also marks the task as having subtasks. New tasks are marked when they are created. */
  marksTask: boolean
}

const copies = <Part extends StoredPart>(
  parts: readonly Part[],
  find: FindCopy = () => undefined,
): Copied<Part>[] =>
  parts.map((template) => ({
    id: null,
    name: template.name,
    description: template.description,
    template,
    highest: highestId(parts),
    awaits: template.dependent_on ? find(template.dependent_on) : undefined,
  }))

export const taskCopies = (tasks: readonly StoredTask[], find?: FindCopy): TaskCopy[] =>
  copies(activeOf(tasks), find)

/** Returns the subtasks of copied tasks. The tasks must have been saved. */
export const subtasksOfCopies = (tasks: readonly TaskCopy[]): SubtaskCopy[] =>
  tasks.flatMap(({ id, template }) =>
    copies(activeOf(template.subtask_template)).map((copy) => ({ ...copy, task: id!, marksTask: false })),
  )

/** Returns new subtasks for a task that the tenant already has. */
export const subtasksOfTask = (task: Id, subtasks: readonly StoredPart[], find: FindCopy): SubtaskCopy[] =>
  copies(subtasks, find).map((copy) => ({ ...copy, task, marksTask: true }))

/**
 * Returns functions that save a template's tasks and subtasks in a tenant's checklist, together with their
 * forms, and delete them again.
 */
export function partsCopy(client: AxiosInstance, checklist: () => Id) {
  const service = rowService(client, 'tapi/')
  const adopter = { user: session.text('USER_ID'), entity: session.text('ENTITY_ID') }

  const forms = new Map<Copied<StoredPart>, () => Promise<unknown>>()

  /** Adds the form of a task or subtask to the list of all forms, once. */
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
      // From now on, the schedule of the task comes from its subtasks.
      const mark = { default_frequency: 1, ...(copy.marksTask && { subtask_status: true }) }
      await service.put(path`chcklist_tasks/${copy.task}`, { chcklist_tasks: mark })
      await enterForm(copy, { task: copy.task, subtask: copy.id! })
    },
  })

  let taskRows: readonly TaskCopy[] = []
  let subtaskRows: readonly SubtaskCopy[] = []
  /**
   * Removes the template ids from deleted copies. Otherwise a server that also counts deleted rows would take
   * these templates as copied.
   */
  const clearTemplateIds = (copies: readonly WrittenRow[], table: string, fields: object) =>
    sendEach(
      copies.filter(({ id }) => id),
      ({ id }) => service.put(path`${table}/${id}`, fields),
    )

  /**
   * Lets copies depend on each other. They are saved with the ids of their templates, because the new ids are
   * only known once all copies are saved.
   */
  const linkCopies = (copies: readonly Copied<StoredPart>[], table: string, wrapper: string) =>
    sendEach(
      copies.filter(({ template }) => Number(template.dependent_on)),
      ({ id, template, awaits }) => {
        const awaited = copies.find((other) => sameId(other.template.id, template.dependent_on))
        const fields = { dependent_on: awaited?.id ?? awaits ?? 0, dependent_adopt: true }
        return client.patch(`tapi/${path`${table}/${id}`}`, { [wrapper]: fields })
      },
    )

  return {
    tasks: (rows: readonly TaskCopy[]) => tasks.save((taskRows = rows)),
    subtasks: (rows: readonly SubtaskCopy[]) => subtasks.save((subtaskRows = rows)),
    async link() {
      await linkCopies(taskRows, 'chcklist_tasks', 'chcklist_tasks')
      await linkCopies(subtaskRows, 'chcklist_subtasks', 'chcklist_sub_tasks')
    },
    /** Deletes everything that was saved, so that the next update adds it again. */
    async takeBack() {
      await subtasks.save([])
      await tasks.save([])
      await clearTemplateIds(subtaskRows, 'chcklist_subtasks', {
        chcklist_sub_tasks: { subtask_template_id: null, max_template_id: null },
      })
      await clearTemplateIds(taskRows, 'chcklist_tasks', {
        chcklist_tasks: { task_template_id: null, max_template_id: null },
      })
    },
  }
}
