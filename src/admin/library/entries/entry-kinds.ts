import type { AxiosInstance } from 'axios'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { versionOf, type ChecklistTemplate } from '../template'
import { checklistsAddress, subtasksAddress, tasksAddress, typeAddress, type EntryPlace } from './entry-lists'

export type EntryKind = 'checklist add' | 'task add' | 'task edit' | 'subtask edit'

interface Entry {
  heading: string
  label: string
  table: string
  /** Returns the fields that link a new entry to its parent. */
  belongs?(place: EntryPlace): object
  /** What else is saved once the entry has been added. */
  completion?: {
    /** The message if that fails. */
    failure: string
    write(client: AxiosInstance, place: EntryPlace, added: Id): Promise<unknown>
  }
  /** Returns the address of the list that a new entry appears in. */
  list?(place: EntryPlace): string
  done: string
  back(place: EntryPlace): string
  /** Returns the page that adds tasks to the new checklist. The user is asked whether to open it. */
  nextPage?(place: EntryPlace, id: Id, name: string): string
}

const changeChecklist = (client: AxiosInstance, id: Id, checklist_template: object) =>
  client.patch(path`checklist_template/${id}`, { checklist_template })

/** Raises the version of a checklist, so that tenants who have adopted it can update their copy. */
async function raiseVersion(client: AxiosInstance, { checklist }: EntryPlace) {
  const checklists = await rowsOrNone<ChecklistTemplate>(client.get(checklistsAddress('All')))
  const template = checklists.find(({ id }) => sameId(id, checklist))
  if (template) await changeChecklist(client, checklist, { version: versionOf(template) + 1 })
}

/** The labels, requests and links of each page that adds or edits a single entry. */
export const entryKinds: Record<EntryKind, Entry> = {
  'checklist add': {
    heading: 'Checklist - Add',
    label: 'Checklist Name',
    table: 'checklist_template',
    completion: {
      failure: 'The checklist is saved, but is not in the library yet.',
      // Without its product, the checklist is missing from the library.
      write: (client, _, id) => changeChecklist(client, id, { product_code: 'MIROVANE_CHCK' }),
    },
    list: ({ type }) => checklistsAddress(type),
    done: 'Do you want to create tasks?',
    back: ({ type }) => typeAddress(type),
    nextPage: ({ type }, id, name) => path`/task_template/add?type=${type}&chk_id=${id}&chk_name=${name}`,
  },
  'task add': {
    heading: 'Task - Add',
    label: 'Task Name',
    table: 'task_template',
    belongs: ({ checklist }) => ({ checklist_template_id: checklist }),
    completion: {
      failure: 'The task is saved, but is not offered to organisations that already have the checklist.',
      write: raiseVersion,
    },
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
