/*
 * Declares templates in three levels, where a subtask belongs to a task and a task to a checklist,
 * next to minutes, admin masters, roles and skills. The levels are tied by owner columns:
 * task_template_id leads up to the task and checklist_template_id to the checklist. Designation,
 * department and function ids all point into admin_masters, whose rows carry a type. Every entry
 * uses the same screen and is marked common.
 */
import { table } from '../engine/schema'
import type { Row, Rows } from '../engine/table'

/**
 * Spliced into the field lists of both task_template and subtask_template, so a field added or
 * renamed here changes both tables. The line breaks inside only separate names, like spaces.
 */
const PLAN_AND_FORM = `
  sla_response sla_response_timespan sla_response_time dependent_on frequency occurance start_time[]
  end_time[] start_date[] end_date[] day_of_the_week[] day_of_the_month[] form_name form_data[]
`

/** Fields of role and skill templates. Versions are counted per designation and department. */
const TAGS =
  'designation_id>admin_masters department_id>admin_masters industry_ids[]>industry process_ids[]>process version'

/** The platform owner's library, from which all tenants can adopt templates. */
export const library = {
  checklist_template: table(
    `
    product_code name description template version kpi_name kpi_description kpi_measures kpi_type
    kpi_industry kpi_role_id[]>kpiroles kpi_process_id[]>process process_id>process industry_id>industry
    industry_id_mutiple[]>industry service_category>tbl_tkt_service sl_response sl_response_timespan
    sl_resolution sl_resolution_timespan assign_type image_id>image currency_type amount approval
    approval_by approval_date_time rejection cancel_by
  `,
    {
      screen: 'COMMON_SCN_LIBRARY',
      title: 'name',
      by: 'active template product_code',
      names: {
        industry: 'industry_id',
        // Computed from other rows, although the key looks like a table name. It takes the tasks
        // whose checklist_template_id equals this row's id and keeps just their active flag, so
        // three tasks give three objects with one key each, and a template without tasks gives an
        // empty list. Renaming that column in task_template means changing the string here too.
        task_template: ({ id }: Row, records: Rows) =>
          records.holding('task_template', 'checklist_template_id', id).map(({ active }) => ({ active })),
      },
      common: true,
      // Rejecting a template also inactivates it.
      switches: true,
      blank: true,
    },
  ),
  task_template: table(
    `checklist_template_id>checklist_template name description template ${PLAN_AND_FORM}`,
    { screen: 'COMMON_SCN_LIBRARY', title: 'name', owner: 'checklist_template_id', common: true },
  ),
  subtask_template: table(`task_template_id>task_template name description template ${PLAN_AND_FORM}`, {
    screen: 'COMMON_SCN_LIBRARY',
    title: 'name',
    owner: 'task_template_id',
    common: true,
  }),
  minutes: table('law name applicable country description frequency provision notice_days corrum adoptflag', {
    screen: 'COMMON_SCN_LIBRARY',
    body: 'minute',
    switches: true,
    title: 'name',
    lists: `law name applicable country description frequency provision notice_days corrum adoptflag inserted_at`,
    common: true,
  }),
  admin_masters: table('type name', {
    screen: 'COMMON_SCN_LIBRARY',
    title: 'name',
    by: 'active type entity_id',
    common: true,
  }),
  admin_role_assignments: table(`${TAGS} function_id>admin_masters role_name`, {
    screen: 'COMMON_SCN_LIBRARY',
    title: 'role_name',
    by: 'active entity_id designation_id department_id',
    common: true,
  }),
  admin_skills: table(`${TAGS} skills_group skills_name`, {
    screen: 'COMMON_SCN_LIBRARY',
    title: 'skills_name',
    by: 'active entity_id designation_id department_id',
    common: true,
  }),
}
