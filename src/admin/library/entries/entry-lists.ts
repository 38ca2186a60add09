import { column, type MasterDefinition, type StoredRecord } from '@/frame/masters/definition'
import { $papi } from '@/frame/requests/http'
import { activeInstead, NotListedError } from '@/kit/lists/not-listed'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { platformMaster } from '../../masters/platform-master'
import { libraryRights } from '../../masters/screens'

/** Where an entry belongs in the library. The pages pass this on in their addresses. */
export interface EntryPlace {
  /** The type of the checklist: "process", "case" or "responsibility". */
  type: string
  checklist: Id
  task: Id
}

const columns = [column('Name', 'name'), column('Description', 'description')]

const TITLES: Record<string, string> = {
  process: 'Process checklists',
  case: 'Case checklists',
  responsibility: 'Role based checklists',
}

/** Returns the address of the active checklist templates of one type, or of "All" types. */
export const checklistsAddress = (type: string) =>
  'checklist_template_all/withoutdomain?ind=All&processs=no_empty_process&image=no_empty_image' +
  path`&active=true&domain=admin&product_code=MIROVANE_CHCK&temp=${type}`

/** Defines the list of checklist templates of one type. All platform users can also inactivate them. */
export const checklistsOf = (type: string): MasterDefinition =>
  platformMaster({
    title: TITLES[type] ?? 'Checklists',
    one: 'checklist',
    table: 'checklist_template',
    ...libraryRights,
    unasked: [...libraryRights.unasked, 'delete_screen'],
    columns,
    places: {
      landing: { path: typeAddress(type), name: 'template_process' },
      add: { path: path`/checklist_template/add?type=${type}`, name: 'checklist_template_add' },
    },
    list: (active) => path`checklist_template?active=${active}&template=${type}&product_code=MIROVANE_CHCK`,
    instead: activeInstead(() => rowsOrNone($papi.get(checklistsAddress(type)))),
  })

/** Returns the page that lists the checklist templates of a type. */
export const typeAddress = (type: string) =>
  type === 'process' ? '/template_process' : path`/template_process?type=${type}`

export const tasksAddress = ({ type, checklist }: Pick<EntryPlace, 'type' | 'checklist'>) =>
  path`/task_template/${checklist}/tasks/?type=${type}`

export const subtasksAddress = ({ type, checklist, task }: EntryPlace) =>
  path`/subtask_template/${task}/subtasks/?type=${type}&chk_id=${checklist}`

export const tasksOf = ({ type, checklist }: Omit<EntryPlace, 'task'>): MasterDefinition =>
  platformMaster({
    title: 'Tasks',
    one: 'task',
    table: 'task_template',
    ...libraryRights,
    columns,
    places: {
      landing: { path: tasksAddress({ type, checklist }), name: 'task_template_list' },
      add: { path: path`/task_template/add?type=${type}&chk_id=${checklist}`, name: 'task_template_add' },
      edit: {
        path: path`/task_template/:id/edit?type=${type}&chk_id=${checklist}`,
        name: 'task_template_edit',
      },
    },
    list: (active) => path`task_template/${checklist}/tasks?active=${active}`,
  })

/** Loads the active subtasks of a task from the tasks of its checklist. */
async function readSubtasks({ checklist, task }: EntryPlace) {
  type Task = { id: Id; subtask_template: StoredRecord[] | null }
  const tasks = await rowsOrNone<Task>($papi.get(path`task_template/${checklist}/tasks?active=true`))
  const found = tasks.find(({ id }) => sameId(id, task))
  if (!found) throw new NotListedError()
  return (found.subtask_template ?? []).filter(({ active }) => !isOff(active))
}

export const subtasksOf = ({ type, checklist, task }: EntryPlace): MasterDefinition =>
  platformMaster({
    title: 'Subtasks',
    one: 'subtask',
    table: 'subtask_template',
    ...libraryRights,
    columns,
    places: {
      landing: { path: subtasksAddress({ type, checklist, task }), name: 'subtask_template_list' },
      edit: {
        path: path`/subtask_template/:id/edit?type=${type}&tsk_id=${task}&chk_id=${checklist}`,
        name: 'subtask_template_edit',
      },
    },
    list: (active) => path`subtask_template/${task}/subtasks?active=${active}`,
    instead: activeInstead(() => readSubtasks({ type, checklist, task })),
  })
