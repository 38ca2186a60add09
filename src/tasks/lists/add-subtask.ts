import { $tenant } from '@/frame/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import { readRecord, tellTask, type AssignedRecord } from '../plan/assigned-record'
import { PLAN_FIELDS } from '../plan/plan'
import { assignmentSteps, runAssignment } from '../plan/run-assignment'
import type { Work } from '../plan/work'
import { findAdded } from './find-added'
import type { OwnerChecklist } from './owner-checklist'
import { subtasksAddress } from './part-masters'

/** What a new subtask takes over from its task: without the last two, no next date is found for it. */
const INHERITED = ['assignes', ...PLAN_FIELDS, 'noof_minutes', 'day_no'] as const

interface Texts {
  name: string
  description: string
}

export type OwnerTask = AssignedRecord & { noof_minutes?: number | null; day_no?: number | null }

export async function readOwner(work: Work): Promise<OwnerTask> {
  const task = await readRecord(work)
  const answer = await $tenant.get(path`chcklistmasters/${work.checklist}/view`)
  const [checklist] = listOf<OwnerChecklist>(answer)
  if (!checklist) throw new Error('The checklist is missing')
  // The work of a case counts from its own day.
  return checklist.templatename === 'case' ? { ...task, frequency: null } : task
}

/**
 * Adds a subtask to a task, by which it is done as well. The function rejects when it was not stored, and can then be
 * called again; it answers what else was not done, in words to be shown.
 */
export function subtaskAdder(work: Work) {
  const store = createOnce({
    find: (texts: Texts) => findAdded(subtasksAddress(work.task, true), texts),
    create: async (chcklist_sub_tasks) =>
      (await $tenant.post<{ data: { id: Id } }>('chcklist_subtasks', { chcklist_sub_tasks })).data.data,
    change: ({ id }, chcklist_sub_tasks) =>
      $tenant.put(path`chcklist_subtasks/${id}`, { chcklist_sub_tasks }),
  })

  return async (texts: Texts, task: OwnerTask): Promise<string[]> => {
    const inherited = Object.fromEntries(INHERITED.map((field) => [field, task[field]]))
    const record = await store({ ...texts, checklist_tasks_id: work.task, ...inherited } as Texts)

    const marked = await tellTask(work)
    if (!task.frequency) return marked
    const assignment = { work: { ...work, subtask: record.id }, plan: task, people: toIds(task.assignes) }
    return [...marked, ...(await runAssignment([assignment], assignmentSteps.subtaskList))]
  }
}
