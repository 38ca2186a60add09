import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { resumable } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import { markStep, peopleOf, readBackground, type AssignedRecord, type Background } from './assigned-record'
import { PLAN_FIELDS } from './plan'
import { assignmentKinds } from './assignment-kinds'
import { assignmentSteps } from './run-assignment'
import type { Assignment } from './work'

/** What a new subtask takes over from its task. */
const INHERITED = ['assignes', 'department_list', ...PLAN_FIELDS, 'form_name', 'form_data'] as const

interface NewSubtask {
  taskid: Id
  chid: Id
  /** What was typed, and the field that it fills. */
  value: string
  columName: 'name'
}

interface Beside {
  /** Its place among the subtasks, from 1. */
  display_order: number
  /** The KPIs of its task. */
  kpiValue?: Id[] | null
}

/** A new subtask, which is done as its task is: by the same people, at the same times. */
export function autoAssignSubtask({ taskid, chid, value, columName }: NewSubtask) {
  const task = { checklist: chid, task: taskid }
  const after = `${value} is added`
  const origin = currentOrigin()
  let known: Background | undefined
  let subtask: Id

  /** Stores it and answers its id. */
  async function create({ display_order, kpiValue }: Beside): Promise<Id> {
    known = await readBackground(task, origin)
    const record = known.record as AssignedRecord & Record<string, unknown>
    const answer = await $tenant.post<{ data: { id: Id } }>('chcklist_subtasks', {
      chcklist_sub_tasks: {
        [columName]: value,
        checklist_tasks_id: taskid,
        display_order,
        entity: origin.entity,
        ...Object.fromEntries(INHERITED.map((field) => [field, record[field]])),
        tbl_kpi_additions_id: kpiValue,
      },
    })
    return answer.data.data.id
  }

  const given = (known: Background): Assignment[] =>
    known.type === 'case' || !known.record.frequency
      ? []
      : [{ work: { ...task, subtask }, plan: known.record, people: peopleOf(known.record, known).assignes }]

  const { run } = resumable([
    {
      failure: `${after}, but its task could not be loaded.`,
      run: async () => (known ??= await readBackground(task, origin)),
    },
    markStep(task, after),
    ...assignmentSteps({
      kind: assignmentKinds.newSubtask,
      assignments: () => given(known!),
      after,
      known: () => known!,
    }),
  ])

  /** Puts it into people's lists, and goes on there after a failure; its answer may have been lost before. */
  function assign(id: Id) {
    subtask = id
    return run()
  }
  return { create, assign }
}
