import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { Id } from '@/kit/values/ids'
import { today } from '@/kit/values/dates'
import { peopleOf, readBackground, tellTask, type AssignedRecord } from './assigned-record'
import { firstDueDay } from './first-due-day'
import { PLAN_FIELDS } from './plan'
import { assignmentSteps, runAssignment } from './run-assignment'

/** What a new subtask takes over from its task. */
const INHERITED = ['assignes', 'department_list', ...PLAN_FIELDS, 'form_name', 'form_data'] as const

interface NewSubtask {
  taskid: Id
  chid: Id
  /** What was typed, and the field that it fills. */
  value: string
  columName: 'name'
  /** Its place among the subtasks, from 1. */
  display_order: number
  /** The KPIs of its task. */
  kpiValue?: Id[] | null
}

/**
 * Adds a subtask that is done as its task is: by the same people, at the same times. Rejects when it was not stored;
 * answers its id, and what else was not done, in words to be shown.
 */
export async function autoAssignSubtask({
  taskid,
  chid,
  value,
  columName,
  display_order,
  kpiValue,
}: NewSubtask): Promise<{ id: Id; problems: string[] }> {
  const work = { checklist: chid, task: taskid }
  const known = await readBackground(work)
  const task = known.record as AssignedRecord & Record<string, unknown>
  const answer = await $tenant.post<{ data: { id: Id } }>('chcklist_subtasks', {
    chcklist_sub_tasks: {
      [columName]: value,
      checklist_tasks_id: taskid,
      display_order,
      entity: session.text('ENTITY_ID'),
      ...Object.fromEntries(INHERITED.map((field) => [field, task[field]])),
      tbl_kpi_additions_id: kpiValue,
    },
  })

  const { id } = answer.data.data
  const marked = await tellTask(work)
  if (known.type === 'case' || !task.frequency) return { id, problems: marked }
  const problems = await runAssignment(
    [{ work: { ...work, subtask: id }, plan: task, people: peopleOf(task, known).assignes }],
    assignmentSteps.newSubtask,
    { line: known.line, firstDay: firstDueDay(task, known.daysOff, today()) ?? today() },
  )
  return { id, problems: [...marked, ...problems] }
}
