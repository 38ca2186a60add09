/*
 * Connects the answers of one form to the server. The template and the presence of a subtask
 * settle a single address, which serves both the first load and the fresh read before a change. A
 * change applies the caller's function to the answers just read and puts the whole resulting list
 * back on the task.
 */
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import type { AnswerLine } from '@/kit/answers/answer-lines'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared, stillListed } from '@/kit/requests/shared-record'
import type { TaskForm } from '../task-form'
import type { Answered } from './pivot'

/** Loads the tasks that have the form, and saves changes to their answers. */
export function useAnswered({ template_name, checklist_tasks_id, checklist_subtasks_id }: TaskForm) {
  const isCase = template_name === 'case'
  const table = isCase ? 'casebasedtask_get' : 'assigned_tasks_get'
  // A case form with task 7 and no subtask gives casebasedtask_get/7/task_level_assign.
  const address =
    checklist_subtasks_id === null
      ? path`${table}/${checklist_tasks_id}/task_level_assign`
      : path`${table}/${checklist_subtasks_id}/subtask_level_assign`
  const tasks = useRecordList<Answered>(address)

  // The body key differs by kind of task, and assigned__tasks has a double underscore, unlike its
  // address.
  const store = ({ id }: Answered, completed_form_data: AnswerLine[]): Promise<unknown> =>
    isCase
      ? $tenant.put(path`casebased_tasks/${id}`, { casebased_task: { completed_form_data } })
      : $tenant.put(path`assigned_tasks/${id}`, { assigned__tasks: { completed_form_data } })

  /** Changes the latest answers, because others may have answered since the list was loaded. */
  const change = (task: Answered, make: (now: AnswerLine[]) => AnswerLine[]) =>
    changeShared({
      held: task,
      look: () =>
        stillListed(
          async () => listOf<Answered>(await $tenant.get(address)),
          task,
          'This task no longer exists.',
        ),
      // A task without answers gives an empty list, so make can rely on an array.
      write: (now) => store(task, make(now.completed_form_data || [])),
    })

  return { tasks, change, isCase }
}
