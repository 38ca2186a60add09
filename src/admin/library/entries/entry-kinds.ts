import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { subtasksAddress, tasksAddress, typeAddress, type EntryPlace } from './entry-lists'

export type EntryKind = 'checklist add' | 'task add' | 'task edit' | 'subtask edit'

interface Entry {
  heading: string
  label: string
  table: string
  /** Returns the fields that link a new entry to its parent. */
  belongs?(place: EntryPlace): object
  /** Fields that are only saved after the entry has been added. */
  completion?: object
  /** Returns the address of the list that a new entry appears in. */
  list?(place: EntryPlace): string
  done: string
  back(place: EntryPlace): string
  /** Returns the page that adds tasks to the new checklist. The user is asked whether to open it. */
  nextPage?(place: EntryPlace, id: Id, name: string): string
}

/** The labels, requests and links of each page that adds or edits a single entry. */
export const entryKinds: Record<EntryKind, Entry> = {
  'checklist add': {
    heading: 'Checklist - Add',
    label: 'Checklist Name',
    table: 'checklist_template',
    // Without its product, the checklist is missing from the library.
    completion: { product_code: 'MIROVANE_CHCK' },
    list: ({ type }) =>
      'checklist_template_all/withoutdomain?ind=All&processs=no_empty_process&image=no_empty_image' +
      path`&active=true&domain=admin&product_code=MIROVANE_CHCK&temp=${type}`,
    done: 'Do you want to create tasks?',
    back: ({ type }) => typeAddress(type),
    nextPage: ({ type }, id, name) => path`/task_template/add?type=${type}&chk_id=${id}&chk_name=${name}`,
  },
  'task add': {
    heading: 'Task - Add',
    label: 'Task Name',
    table: 'task_template',
    belongs: ({ checklist }) => ({ checklist_template_id: checklist }),
    list: ({ checklist }) => path`task_template/${checklist}/tasks?active=true`,
    done: 'Task added successfully!',
    back: tasksAddress,
  },
  'task edit': {
    heading: 'Task - Edit',
    label: 'Task Name',
    table: 'task_template',
    done: 'Task updated successfully!',
    back: tasksAddress,
  },
  'subtask edit': {
    heading: 'Subtask - Edit',
    label: 'Subtask Name',
    table: 'subtask_template',
    done: 'Subtask updated successfully!',
    back: subtasksAddress,
  },
}
