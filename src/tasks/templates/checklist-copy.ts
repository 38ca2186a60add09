import { currentOrigin } from '@/frame/session/origin'
import { createOnce } from '@/kit/requests/create-once'
import { notSaved } from '@/kit/requests/partly-saved'
import { noneIfMissing } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import type { RowService } from '@/kit/requests/row-service'
import { rowWriter, textsOf, type WrittenRow } from '@/kit/requests/row-writer'
import { sameId, type Id } from '@/kit/values/ids'
import type { SubtaskRow, TaskRow, Template } from './copy-rows'

export type CopiedChecklist = Pick<Template, 'name' | 'description' | 'template'> &
  Partial<Pick<Template, 'industry' | 'process'>>

interface Listed {
  id: Id
  name: string | null
  description: string | null
  templatename: string | null
}

const tasksAddress = (checklist: Id | undefined) => path`chcklist_tasks/${checklist}/tasks?active=true`

/** The creator saved with all copied checklists and their parts. */
const CREATOR = 1

/**
 * Returns functions that save a checklist, its tasks and its subtasks, one step at a time. A step throws if
 * part of it is missing. Calling it again saves only what is missing, and creates nothing twice.
 */
export function checklistCopy(service: RowService) {
  const { entity } = currentOrigin()
  let new_chk_id: Id | undefined
  let assigned_resp: readonly Id[] = []

  const chcklist = ({ template, ...fields }: CopiedChecklist) => ({
    ...fields,
    templatename: template,
    entity,
    created_by_id: String(CREATOR),
    ...(template === 'responsibility' && { assignees: assigned_resp, users_id: assigned_resp }),
  })

  const create = createOnce({
    // An earlier copy of the same template has the same name and description, but it also has tasks.
    async find({ name, description, template }: CopiedChecklist) {
      const alike = (await service.list<Listed>('chcklistmasters?active=true')).filter(
        (found) => found.templatename === template && textsOf(found) === textsOf({ name, description }),
      )
      const tasks = await Promise.all(alike.map(({ id }) => noneIfMissing(service.list(tasksAddress(id)))))
      return alike.filter((_, index) => tasks[index]!.length === 0)
    },
    known: () => [],
    create: async (fields) => ({
      id: await service.create('chcklistmasters', { chcklist: chcklist(fields) }),
    }),
    change: ({ id }, fields) => service.put(path`chcklistmasters/${id}`, { chcklist: chcklist(fields) }),
  })

  async function savechecklists(fields: CopiedChecklist, people: readonly Id[] = []) {
    assigned_resp = [...people]
    new_chk_id = (await create(fields)).id
  }

  /** Rows are saved at the same time, so each needs a position to keep its place. */
  const common = <Row extends WrittenRow>(row: Row, neighbours: readonly Row[]) => ({
    name: row.name,
    description: row.description,
    display_order: neighbours.indexOf(row) + 1,
    assignes: assigned_resp,
    created_by_id: CREATOR,
  })

  const tasks = rowWriter(service, {
    table: 'chcklist_tasks',
    wrapper: 'chcklist_tasks',
    bodyOf: (row: TaskRow, rows) => ({ ...common(row, rows), checklist_id: new_chk_id }),
    listOf: ({ checklist_id }) => tasksAddress(checklist_id),
  })

  async function savetasks(rows: readonly TaskRow[]) {
    await tasks.save(rows)
    tasks.forgetWrites()
  }

  const markTask = (task: Id | null) =>
    service.put(path`chcklist_tasks/${task}`, { chcklist_tasks: { subtask_status: true } })

  const subtasks = rowWriter(service, {
    table: 'chcklist_subtasks',
    wrapper: 'chcklist_sub_tasks',
    bodyOf: (row: SubtaskRow, rows) => ({
      ...common(
        row,
        rows.filter((other) => sameId(other.checklist_tasks_id, row.checklist_tasks_id)),
      ),
      name: String(row.name ?? ''),
      checklist_tasks_id: row.checklist_tasks_id,
    }),
    listOf: ({ checklist_tasks_id }) => path`chcklist_subtasks/${checklist_tasks_id}/subtasks?active=true`,
    // If this fails, it is repeated at the end.
    follow: ({ checklist_tasks_id }) =>
      markTask(checklist_tasks_id).catch((error) => logFailure('Mark of a task', error)),
  })

  const marked = new Set<Id | null>()

  async function update_subtask_status(rows: readonly SubtaskRow[]) {
    const open = rows.filter(({ checklist_tasks_id }) => !marked.has(checklist_tasks_id))
    const { done, failed } = await sendAll(open, ({ checklist_tasks_id }) => markTask(checklist_tasks_id))
    for (const { item } of done) marked.add(item.checklist_tasks_id)
    if (failed.length) throw notSaved(failed, ({ name }) => name)
  }

  /** Saves the subtasks. Those without a task are left out. */
  async function savesubtasks(rows: readonly SubtaskRow[]) {
    const placed = rows.filter(({ checklist_tasks_id }) => checklist_tasks_id)
    await subtasks.save(placed)
    await update_subtask_status(placed)
  }

  /** Inactivates the new checklist, if there is one. */
  async function delete_tasks() {
    if (new_chk_id) await service.put(path`chcklistmasters/${new_chk_id}/inactivate`)
  }

  return { savechecklists, savetasks, savesubtasks, delete_tasks }
}
