import type { AxiosInstance } from 'axios'
import { path } from '@/kit/requests/path'
import { rowService } from '@/kit/requests/row-service'
import { rowWriter } from '@/kit/requests/row-writer'
import type { Id } from '@/kit/values/ids'
import { partFields, type Part, type Task } from './parts'

/**
 * Writes the tasks of a template and then their subtasks. After a failure the next call writes what is missing. What has
 * been taken out of use is no matter of this save.
 */
export const partsSave = (client: AxiosInstance) => partsWriter(client, partFields)

/** The same for their names alone. */
export const namesSave = (client: AxiosInstance) => partsWriter(client, ({ name }) => ({ name }))

function partsWriter(
  client: AxiosInstance,
  fieldsOf: (part: Part, neighbours: readonly Part[]) => { name: string },
) {
  const service = rowService(client, 'api/')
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
  const subtasks = rowWriter(service, {
    table: 'subtask_template',
    wrapper: 'subtask_template',
    bodyOf: (subtask: Part) => {
      const owner = owners.get(subtask)!
      return { task_template_id: owner.id, ...fieldsOf(subtask, owner.subtasks) }
    },
    listOf: ({ task_template_id }) => path`subtask_template/${task_template_id}/subtasks?active=true`,
    leavesRemoved: true,
    inOrder: true,
  })

  return async (id: Id, edited: readonly Task[]) => {
    template = id
    const named = edited.filter(({ name }) => name.trim())
    const parts = named.flatMap((task) =>
      task.subtasks.filter(({ name }) => name.trim()).map((subtask) => [subtask, task] as const),
    )
    owners = new Map(parts)
    const all = parts.map(([subtask]) => subtask)
    await tasks.save(named)
    await subtasks.save(all)
    // Parts that wait for a new one can name it only now; nothing else is written again.
    await tasks.save(named)
    await subtasks.save(all)
  }
}
