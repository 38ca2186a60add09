import type { AxiosInstance } from 'axios'
import { noneIfMissing } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { rowService } from '@/kit/requests/row-service'
import { rowWriter } from '@/kit/requests/row-writer'
import { copyOf } from '@/kit/values/copy-of'
import { sameId, type Id } from '@/kit/values/ids'
import { editedTasks, partFields, takeOver, type Part, type StoredTask, type Task } from './parts'

/**
 * Loads and saves the tasks of a template with their subtasks. After a failure, the next save sends only what
 * is missing. Parts removed from the list are not touched, because they are inactivated separately.
 */
export const templateParts = (client: AxiosInstance) => storedParts(client, partFields)

/** Loads and saves the tasks of a template, but only their names. */
export const templateNames = (client: AxiosInstance) => storedParts(client, ({ name }) => ({ name }))

function storedParts(
  client: AxiosInstance,
  fieldsOf: (part: Part, neighbours: readonly Part[]) => { name: string },
) {
  const service = rowService(client, 'api/')
  const readTasks = (id: Id) =>
    noneIfMissing(service.list<StoredTask>(path`task_template/${id}/tasks?active=true`))
  /** Returns the subtasks of a task. They are loaded together with the tasks. */
  const listSubtasks = async (task: string) =>
    (await readTasks(template)).find(({ id }) => sameId(id, task))?.subtask_template ?? []
  let template: Id
  let owners = new Map<Part, Task>()

  const tasks = rowWriter(service, {
    table: 'task_template',
    wrapper: 'task_template',
    bodyOf: (task: Task, rows) => ({ checklist_template_id: template, ...fieldsOf(task, rows) }),
    listOf: ({ checklist_template_id }) => path`task_template/${checklist_template_id}/tasks?active=true`,
    leavesRemoved: true,
    inOrder: true,
  })
  const subtasks = rowWriter(
    { ...service, list: listSubtasks as typeof service.list },
    {
      table: 'subtask_template',
      wrapper: 'subtask_template',
      bodyOf: (subtask: Part) => {
        const owner = owners.get(subtask)!
        return { task_template_id: owner.id, ...fieldsOf(subtask, owner.subtasks) }
      },
      listOf: ({ task_template_id }) => String(task_template_id),
      leavesRemoved: true,
      inOrder: true,
    },
  )

  const readNow = async (id: Id) => editedTasks(await readTasks(id))
  /** The tasks as they were when the form was opened. */
  let before: Task[] = []

  async function read(id: Id) {
    before = await readNow(id)
    return copyOf(before)
  }

  async function save(id: Id, edited: readonly Task[]) {
    if (before.length) {
      const now = await readNow(id).catch((error: unknown) => logFailure('Second look at tasks', error))
      if (now) takeOver(edited, before, now)
    }
    template = id
    const named = edited.filter(({ name }) => name.trim())
    const parts = named.flatMap((task) =>
      task.subtasks.filter(({ name }) => name.trim()).map((subtask) => [subtask, task] as const),
    )
    owners = new Map(parts)
    const all = parts.map(([subtask]) => subtask)
    await tasks.save(named)
    await subtasks.save(all)
    // Parts that depend on a new part can only now refer to its id. Unchanged parts are not sent again.
    await tasks.save(named)
    await subtasks.save(all)
  }

  return { read, save }
}
