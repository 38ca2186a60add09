import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { resumable } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import { inheritedPeople, markStep, peopleOf, readBackground, type Background } from './assigned-record'
import { enterTakenForm } from '../checklists/details/form-entry'
import { PLAN_FIELDS } from './plan'
import { assignmentKinds } from './assignment-kinds'
import { assignmentSteps } from './run-assignment'
import type { Assignment } from './work'

const INHERITED = ['assignes', 'department_list', ...PLAN_FIELDS, 'form_name', 'form_data'] as const
/** Only tasks of cases have a response time, so it is left out if it is null. */
const RESPONSE_TIME = ['sla_response', 'sla_response_timespan'] as const

/** Returns the fields that a new subtask takes over from its task. */
export const inheritedFields = (task: object) => ({
  ...Object.fromEntries(INHERITED.map((field) => [field, Reflect.get(task, field)])),
  ...Object.fromEntries(RESPONSE_TIME.map((field) => [field, Reflect.get(task, field) ?? undefined])),
})

interface NewSubtask {
  taskid: Id
  chid: Id
  /** The text that the user entered. `columName` is the field it belongs to. */
  value: string
  columName: 'name'
  /** Additional fields for the entry of its form in the list of all forms. */
  withForm?: object
}

interface OtherFields {
  /** Position among the subtasks, starting at 1. */
  display_order: number
  /** The KPIs of the task. */
  kpiValue?: Id[] | null
}

/** Returns functions that create a subtask with the plan and assignees of its task, and assign the work. */
export function autoAssignSubtask({ taskid, chid, value, columName, withForm = {} }: NewSubtask) {
  const task = { checklist: chid, task: taskid }
  const after = `${value} is added`
  const origin = currentOrigin()
  let known: Background | undefined
  let subtask: Id

  /** Saves the subtask and returns its id. */
  async function create({ display_order, kpiValue }: OtherFields): Promise<Id> {
    known = await readBackground(task, origin)
    const { record } = known
    const answer = await $tenant.post<{ data: { id: Id } }>('chcklist_subtasks', {
      chcklist_sub_tasks: {
        [columName]: value,
        checklist_tasks_id: taskid,
        display_order,
        entity: origin.entity,
        ...inheritedFields(record),
        ...inheritedPeople(record, known),
        tbl_kpi_additions_id: kpiValue,
      },
    })
    return answer.data.data.id
  }

  const given = (known: Background): Assignment[] =>
    known.type === 'case' || !known.record.frequency
      ? []
      : [{ work: { ...task, subtask }, plan: known.record, people: peopleOf(known.record, known).assignes }]

  const { press } = resumable([
    {
      failure: `${after}, but its task could not be loaded.`,
      run: async () => (known ??= await readBackground(task, origin)),
    },
    { failure: after, run: () => enterTakenForm([{ ...task, subtask }], known!.record.form_name, withForm) },
    markStep(task, after),
    ...assignmentSteps({
      kind: assignmentKinds.newSubtask,
      assignments: () => given(known!),
      after,
      known: () => known!,
    }),
  ])

  /** Puts the subtask into people's lists. Calling it again resumes at the failed step. */
  function assign(id: Id) {
    subtask = id
    return press()
  }
  return { create, assign }
}
