import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { versionOf, type ChecklistTemplate, type KpiTemplate } from '../template'
import type { StoredPart, StoredTask } from '../tasks/parts'

/** The user who adopts a template, and the entity that gets it. */
export interface Adopter {
  user: string
  entity: string
}

/** Returns the request body for the tenant's copy of a checklist. `day` is the current date in UTC. */
export const checklistBody = (template: ChecklistTemplate, { user, entity }: Adopter, day: string) => ({
  name: template.name ?? null,
  description: template.description ?? null,
  templatename: template.template,
  image_id: template.image_id ?? null,
  template_id: template.id,
  created_by: user,
  adopted_date: day,
  adopted_version: versionOf(template),
  process_id_mutiple: template.kpi_process_id,
  industry_id_mutiple: template.industry_id_mutiple,
  entity,
})

/**
 * Returns the fields that tasks and subtasks have in common. `dependent_on` still holds the id of a template,
 * until all copies are saved and can be linked.
 */
const partBody = (part: StoredPart, { user, entity }: Adopter, highest: Id) => ({
  name: part.name,
  description: part.description,
  created_by_id: user,
  day_of_the_month: part.day_of_the_month,
  day_of_the_week: part.day_of_the_week,
  start_date: part.start_date,
  end_date: part.end_date,
  start_time: part.start_time,
  end_time: part.end_time,
  frequency: part.frequency,
  occurance: part.occurance,
  form_name: part.form_name,
  form_data: part.form_data,
  max_template_id: highest,
  entity,
  sla_response: part.sla_response,
  sla_response_timespan: part.sla_response_timespan,
  sla_response_time: part.sla_response_time ?? null,
  dependent_on: part.dependent_on,
  dependent_adopt: false,
})

export const taskBody = (task: StoredTask, checklist: Id, adopter: Adopter, highest: Id) => ({
  ...partBody(task, adopter, highest),
  checklist_id: checklist,
  ...(activeOf(task.subtask_template).length > 0 && { subtask_status: true }),
  task_template_id: task.id,
})

export const subtaskBody = (subtask: StoredPart, task: Id, adopter: Adopter, highest: Id) => ({
  ...partBody(subtask, adopter, highest),
  checklist_tasks_id: task,
  subtask_template_id: subtask.id,
})

/** Returns the parts that are not inactive. */
export const activeOf = <Part extends { active?: unknown }>(parts: readonly Part[] | null): Part[] =>
  (parts ?? []).filter(({ active }) => !isOff(active))

export const highestId = (parts: readonly { id: Id }[]) => Math.max(0, ...parts.map(({ id }) => Number(id)))

/** What the user enters when adopting a KPI. */
export interface KpiChoices {
  /** The template's name by default. The user changes it if the tenant already has a KPI of that name. */
  kpi_name: string
  calc_method: string | null
  uom_id: Id | null
  target_mode: string | null
  desig_list: Id[]
  dept_list: Id[]
}

/**
 * Returns the request body for the tenant's copy of a KPI. With `isPlain`, it has one industry and no entity.
 */
export const kpiBody = (
  template: KpiTemplate,
  choices: KpiChoices,
  { user, entity }: Adopter,
  day: string,
  isPlain: boolean,
) => ({
  ...choices,
  kpi_type: template.kpi_type ?? null,
  measures: template.kpi_measures,
  description: template.kpi_description,
  ...(isPlain
    ? { kpi_industry: template.kpi_industry ?? null }
    : { industry_id_mutiple: template.industry_id_mutiple, entity }),
  kpi_process_id: template.kpi_process_id,
  kpi_role_id: template.kpi_role_id,
  created_by: user,
  updated_by: user,
  template_id: template.id,
  adopted_date: day,
})
