import { $tenant } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { resumable } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import { markStep, readRecord, type AssignedRecord } from '../plan/assigned-record'
import { PLAN_FIELDS } from '../plan/plan'
import { assignmentKinds } from '../plan/assignment-kinds'
import { assignmentSteps } from '../plan/run-assignment'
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
 * Adds a subtask to a task, by which it is done as well, with the texts as they stand at each save. Saved again after a
 * failure, it goes on from there. `known` are the subtasks that the task has already.
 */
export function subtaskAdder(
  work: Work,
  texts: () => Texts,
  owner: OwnerTask,
  known: () => readonly NamedRecord[],
) {
  const store = createOnce({
    find: (texts: Texts) => findAdded(subtasksAddress(work.task, true), texts),
    known,
    create: async (chcklist_sub_tasks) =>
      (await $tenant.post<{ data: { id: Id } }>('chcklist_subtasks', { chcklist_sub_tasks })).data.data,
    change: ({ id }, chcklist_sub_tasks) =>
      $tenant.put(path`chcklist_subtasks/${id}`, { chcklist_sub_tasks }),
  })
  const inherited = Object.fromEntries(INHERITED.map((field) => [field, owner[field]]))
  let subtask: Id

  return resumable([
    {
      failure: 'Not saved.',
      sends: texts,
      run: async (sent: Texts) =>
        (subtask = (await store({ ...sent, checklist_tasks_id: work.task, ...inherited } as Texts)).id),
    },
    markStep(work, 'The subtask is added'),
    ...assignmentSteps({
      kind: assignmentKinds.subtaskList,
      assignments: () =>
        owner.frequency ? [{ work: { ...work, subtask }, plan: owner, people: toIds(owner.assignes) }] : [],
      after: 'The subtask is added',
    }),
  ])
}
