import type { Id } from '@/kit/values/ids'

/** The form of a task or subtask, as the list of forms returns it. */
export interface TaskForm {
  id: Id
  form_name: string | null
  checklist_name: string | null
  /** The type of the checklist. */
  template_name: string | null
  task_name: string | null
  checklist_tasks_id: Id
  checklist_subtasks_id: Id | null
}

const MEMBERS = [
  'id',
  'form_name',
  'checklist_name',
  'template_name',
  'task_name',
  'checklist_tasks_id',
  'checklist_subtasks_id',
] as const satisfies (keyof TaskForm)[]

/** Returns the form as JSON, for use in an address. */
export const linkOf = (form: TaskForm): string => JSON.stringify(form, [...MEMBERS])

const isWholeNumber = (id: unknown) => /^\d{1,15}$/.test(String(id))

/** Returns the form in an address, or null if it is invalid. Requests use its ids, which must be numbers. */
export function formOfLink(link: unknown): TaskForm | null {
  const form = parsed(link)
  if (!isWholeNumber(form?.checklist_tasks_id)) return null
  const subtask = form!.checklist_subtasks_id ?? null
  return subtask === null || isWholeNumber(subtask) ? { ...form!, checklist_subtasks_id: subtask } : null
}

function parsed(link: unknown): TaskForm | null {
  try {
    return JSON.parse(String(link))
  } catch {
    return null
  }
}
