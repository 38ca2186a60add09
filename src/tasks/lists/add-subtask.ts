import { $tenant } from '@/frame/requests/http'
import type { NamedRecord } from '@/frame/requests/record-list'
import { currentOrigin } from '@/frame/session/origin'
import { resumable } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { toIds, type Id } from '@/kit/values/ids'
import { enterTakenForm } from '../checklists/details/form-entry'
import { markStep, readRecord, type AssignedRecord } from '../plan/assigned-record'
import { assignmentKinds } from '../plan/assignment-kinds'
import { assignmentSteps } from '../plan/run-assignment'
import { inheritedFields } from '../plan/subtask-auto-assign'
import type { Work } from '../plan/work'
import { findAdded } from './find-added'
import type { OwnerChecklist } from './owner-checklist'
import { subtasksAddress } from './part-masters'

/** Further fields that a new subtask takes over from its task on this page. */
const FURTHER = ['tbl_kpi_additions_id', 'noof_minutes', 'day_no'] as const

interface Texts {
  name: string
  description: string
}

export async function readOwner(work: Work): Promise<AssignedRecord> {
  const task = await readRecord(work)
  const answer = await $tenant.get(path`chcklistmasters/${work.checklist}/view`)
  const [checklist] = listOf<OwnerChecklist>(answer)
  if (!checklist) throw new Error('The checklist is missing')
  // Tasks of a case have no plan: their dates depend on the case.
  return checklist.templatename === 'case' ? { ...task, frequency: null } : task
}

/**
 * Returns the steps that add a subtask and assign it to the people of its task. After a failure they resume,
 * with the latest name and description. `known` returns the existing subtasks.
 */
export function subtaskAdder(
  work: Work,
  texts: () => Texts,
  owner: AssignedRecord,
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
  const inherited = {
    ...inheritedFields(owner),
    ...Object.fromEntries(FURTHER.map((field) => [field, Reflect.get(owner, field)])),
  }
  const { entity } = currentOrigin()
  let subtask: Id

  return resumable([
    {
      failure: 'Not saved.',
      sends: texts,
      run: async (sent: Texts) =>
        (subtask = (await store({ ...sent, checklist_tasks_id: work.task, ...inherited } as Texts)).id),
    },
    {
      failure: 'The subtask is added.',
      run: () => enterTakenForm([{ ...work, subtask }], owner.form_name, { entity }),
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
