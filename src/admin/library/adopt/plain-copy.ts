/*
 * Copies a checklist template into the tenant as bare rows of names and descriptions. The steps
 * run on shared variables: the first fills `tasks` and `subtasks`, a later one sets `checklist`,
 * and the row writers read all three when they build their bodies. So the checklist must be saved
 * before its tasks, and the tasks before their subtasks.
 */
import { pageClient } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import { rowService } from '@/kit/requests/row-service'
import { rowWriter, type WrittenRow } from '@/kit/requests/row-writer'
import { utcToday } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { copySteps } from '@/tasks/templates/copy-steps'
import type { Library } from '../library'
import { readAdoptions, refuseIfAdopted } from '../cards/use-templates'
import type { StoredPart } from '../tasks/parts'
import type { ChecklistTemplate } from '../template'
import { readTasks, type ChecklistCopy } from './adopt-checklist'
import { activeOf } from './bodies'

/** The user id saved as the creator of all copied checklists, tasks and subtasks. */
const CREATOR = 1

interface TaskRow extends WrittenRow {
  /**
   * Holds active subtasks only, since their number decides whether the task is marked as having
   * subtasks.
   */
  subtasks: StoredPart[]
}

interface SubtaskRow extends WrittenRow {
  /**
   * The row itself and not its id, which is still null when the subtask rows are built.
   */
  task: TaskRow
}

const textsOf = ({ name, description }: StoredPart) => ({ id: null, name, description })

/** Copies a checklist with its tasks and subtasks into the tenant, but without schedules and forms. */
export function plainCopy(library: Library, template: ChecklistTemplate): ChecklistCopy {
  const client = pageClient()
  const service = rowService(client, 'tapi/')
  let checklist: Id | undefined
  let tasks: TaskRow[]
  let subtasks: SubtaskRow[]

  const create = createOnce({
    known: () => [],
    // Finds the checklist by its template. The id returned is that of the tenant's checklist, not
    // that of the adoption record.
    find: async () =>
      (await readAdoptions(library, 'checklist'))
        .filter(({ template_id }) => sameId(template_id, template.id))
        .map(({ adopted_mstr_checklist_id }) => ({ id: adopted_mstr_checklist_id! })),
    create: async (chcklist: object) => ({ id: await service.create('chcklistmasters', { chcklist }) }),
  })
  const taskRows = rowWriter(service, {
    table: 'chcklist_tasks',
    wrapper: 'chcklist_tasks',
    inOrder: true,
    // A task with two active subtasks gets `subtask_status: true`. If all its subtasks are
    // inactive, the field is left out, not sent as false.
    bodyOf: ({ name, description, subtasks }: TaskRow) => ({
      name,
      description,
      checklist_id: checklist!,
      created_by_id: CREATOR,
      ...(subtasks.length > 0 && { subtask_status: true }),
    }),
    listOf: ({ checklist_id }) => path`chcklist_tasks/${checklist_id}/tasks?active=true`,
  })
  const subtaskRows = rowWriter(service, {
    table: 'chcklist_subtasks',
    wrapper: 'chcklist_sub_tasks',
    inOrder: true,
    bodyOf: ({ name, description, task }: SubtaskRow) => ({
      name,
      description,
      checklist_tasks_id: task.id!,
      created_by_id: CREATOR,
    }),
    listOf: ({ checklist_tasks_id }) => path`chcklist_subtasks/${checklist_tasks_id}/subtasks?active=true`,
  })

  return copySteps(client, {
    steps: [
      async () => {
        tasks = activeOf(await readTasks(client, template)).map((task) => ({
          ...textsOf(task),
          subtasks: activeOf(task.subtask_template),
        }))
        // Each subtask must point to the same object that is in `tasks`, because saving the tasks
        // puts the new id there. With a clone, `task.id` would stay null.
        subtasks = tasks.flatMap((task) => task.subtasks.map((subtask) => ({ ...textsOf(subtask), task })))
      },
      () => refuseIfAdopted(() => readAdoptions(library, 'checklist'), template, 'checklist'),
      async () => {
        // No `adopted_version` is sent. An adoption without one counts as version 0, so `isBehind`
        // is false for it.
        const { id } = await create({
          name: template.name,
          description: template.description,
          templatename: template.template,
          industry: template.industry,
          processid: template.process_id,
          template_id: template.id,
          created_by_id: String(CREATOR),
          adopted_date: utcToday(),
        })
        checklist = id
      },
      () => taskRows.save(tasks),
      () => subtaskRows.save(subtasks),
    ],
    takeBack: async () => {
      // `checklist` is set only after `create` has returned, so it can't tell whether a failed
      // request left a checklist behind. If none is found, there is nothing to inactivate.
      const begun = await create.stored()
      if (begun) await service.put(path`chcklistmasters/${begun.id}/inactivate`)
    },
  })
}
