/*
 * Describes the tables for checklists, their tasks and subtasks, the work handed out from them,
 * and cases with their own tasks. The entries call table() with a field list and options, and some
 * add computed names: functions that take a row and the records and look up related rows when
 * called. Work rows hold references to a task or subtask, so form details and dependencies are
 * read from that definition through definitionOf. The figures of a case are worked out from its
 * task rows through tasksOf. None of these functions changes a row.
 */
import { table } from '../engine/schema'
import type { Row, Rows } from '../engine/table'
import { toBoolean, toIds } from '../engine/values'

/** Returns the subtask that the work is for, or its task if there is none. Its form is the one to fill in. */
const definitionOf = ({ checklist_tasks_id, checklist_subtasks_id }: Row, records: Rows) =>
  records.get('chcklist_subtasks', checklist_subtasks_id) ?? records.get('chcklist_tasks', checklist_tasks_id)

/**
 * Spread into the names of assigned_tasks and casebased_tasks. A table that uses it needs the
 * columns checklist_tasks_id and checklist_subtasks_id, because definitionOf reads both. The
 * spread runs while `tasks` is being built, so this constant has to stand above it.
 */
const FORM = {
  // The choice is between whole rows, not single fields. If the subtask is found but has no form
  // name, the result is null, even if its task has one.
  form_name: (row: Row, records: Rows) => definitionOf(row, records)?.form_name ?? null,
  // Falls back to an empty list instead of null, so readers can loop over it even when neither a
  // subtask nor a task is found.
  form_data: (row: Row, records: Rows) => definitionOf(row, records)?.form_data ?? [],
}

/**
 * Only an explicit false leaves a task out; a row whose `active` is missing or null still counts.
 * The counts and the expected date of a case all start from this list, so they agree on which
 * tasks belong to it.
 */
const tasksOf = ({ id }: Row, records: Rows) =>
  records.holding('casebased_tasks', 'case_instance_id', id).filter(({ active }) => active !== false)

/**
 * In the field lists, `[]` marks a field that holds a list, and `>` comes before the table that
 * its ids point to, as in `assignes[]>users`. Under `names`, a string is a path through such
 * references: `checklist_tasks_id.checklist_id.name` goes from the work to its task, then to the
 * checklist, then to its name. A function is used where a path is not enough.
 */
export const tasks = {
  chcklistmasters: table(
    `
    name description templatename industry process processid>process process_id_mutiple[]>process
    industry_id_mutiple[]>industry tbl_kpi_additions_id[]>tbl_kpi_additions
    ticket_category>ticket_category_mstr drive_type>drive_type_mstr policy_type>policy_type_mstr
    highway_landing_type_id>global_mstr users_id[]>users assignees[]>users department_list[]>department
    transfer[]>users image_id>image template_id>checklist_template adopted_date adopted_version
    max_task_id
  `,
    {
      screen: 'SCN_CHCK_MY_CHECKLIST',
      body: 'chcklist',
      by: 'active entity_id type=templatename',
      names: {
        // Returns the stored value unchanged.
        created_by: (row) => row.created_by,
        created_at: 'inserted_at',
        // Counts tasks but not their subtasks. With five tasks, of which one has `active` false
        // and one has no value there, the result is 4.
        totaltask: ({ id }, records) =>
          records.holding('chcklist_tasks', 'checklist_id', id).filter(({ active }) => active !== false)
            .length,
      },
    },
  ),
  chcklist_tasks: table(
    `
    checklist_id>chcklistmasters name description display_order assignes[]>users
    department_list[]>department subtask_status default_frequency form_name form_data[] sla_response
    sla_response_timespan sla_response_time dependent_on>chcklist_tasks dependent_adopt visit_reference
    tbl_kpi_additions_id[]>tbl_kpi_additions noof_minutes day_no task_template_id>task_template
    max_template_id max_subtask_id frequency occurance start_time[] end_time[] start_date[] end_date[]
    day_of_the_week[] day_of_the_month[] active
  `,
    {
      screen: 'SCN_CHCK_MY_CHECKLIST',
      title: 'name',
      owner: 'checklist_id',
      names: {
        // Gives 1 or 0 in place of the stored value; toBoolean decides what counts as true.
        subtask_status: ({ subtask_status }) => Number(toBoolean(subtask_status)),
        // Unlike totaltask, this keeps inactive subtasks and marks them with `active` 0. Missing
        // values become an empty list or null, because keys that are undefined would vanish from
        // JSON.
        subtask_list: ({ id }, records) =>
          records
            .holding('chcklist_subtasks', 'checklist_tasks_id', id)
            .map((subtask) => ({
              id: subtask.id,
              name: subtask.name,
              active: Number(subtask.active !== false),
              assignes: subtask.assignes ?? [],
              dependent_on: subtask.dependent_on ?? null,
              sla_response: subtask.sla_response ?? null,
              sla_response_timespan: subtask.sla_response_timespan ?? null,
            })),
      },
    },
  ),
  chcklist_subtasks: table(
    `
    checklist_tasks_id>chcklist_tasks subtask_template_id>subtask_template subtask_status
    default_frequency name description display_order assignes[]>users department_list[]>department
    form_name form_data[] sla_response sla_response_timespan sla_response_time
    dependent_on>chcklist_subtasks dependent_adopt visit_reference tbl_kpi_additions_id[]>tbl_kpi_additions
    noof_minutes day_no max_template_id frequency occurance start_time[] end_time[] start_date[] end_date[]
    day_of_the_week[] day_of_the_month[] active
  `,
    {
      screen: 'SCN_CHCK_MY_CHECKLIST',
      body: 'chcklist_sub_tasks',
      title: 'name',
      owner: 'checklist_tasks_id',
      names: { task_id: 'checklist_tasks_id.id' },
    },
  ),
  checklist_frequency: table(
    `
    users_id>users checklist_id>chcklistmasters checklist_tasks_id>chcklist_tasks
    checklist_subtasks_id>chcklist_subtasks frequency occurance start_time end_time start_date end_date
    day_of_the_week day_of_the_month
  `,
    { body: 'frequency' },
  ),
  chckvisitFrequency: table(
    `
    checklist_id>chcklistmasters task_id>chcklist_tasks tkt_catg_id>ticket_category_mstr
    drive_type_id>drive_type_mstr policy_type_id>policy_type_mstr frequency visit_no
  `,
    { body: 'checklist_visit_frequency_bulk' },
  ),
  assigned_tasks: table(
    `
    users_id>users checklist_tasks_id>chcklist_tasks checklist_subtasks_id>chcklist_subtasks status
    frequency occurance start_date end_date start_time end_time day_of_the_week day_of_the_month
    actual_start_date actual_monthyear completion_date delayed remarks completed_form_data[]
    file_details[] switch_task_flags tbl_kpi_additions_id>tbl_kpi_additions noof_minutes day_no
    time_taken_to_close slab_flag with_slab without_slab
  `,
    {
      body: 'assigned__tasks',
      // Managers can correct the answers and hand the work over. Only the assignee can close it.
      held: {
        by: 'users_id',
        fields: ['status', 'users_id', 'remarks', 'active'],
        // The exception to the hold on the fields above. Handing work over changes users_id, which
        // is itself a held field. The comparison is exact, so the status must be spelled in lower
        // case.
        unless: ({ status }) => status === 'reassigned',
      },
      names: {
        user_name: 'users_id',
        checklist_id: 'checklist_tasks_id.checklist_id.id',
        checklist_name: 'checklist_tasks_id.checklist_id.name',
        template_name: 'checklist_tasks_id.checklist_id.templatename',
        task_name: 'checklist_tasks_id',
        subtask_name: 'checklist_subtasks_id',
        ...FORM,
        task_active: 'checklist_tasks_id.active',
        subtask_active: 'checklist_subtasks_id.active',
      },
    },
  ),
  reassigned_tasks: table(
    'checklist_tasks_id checklist_id checklist_subtasks_id assign_from>users assign_to>users',
    { body: 'reassigned_task' },
  ),
  scenarios: table('name code', { screen: 'SCN_SCENARIOS', record: 'name code entity active' }),
  esclation: table(
    `
    scenarios_id>scenarios mail_config esclation_config department_ids[]>department users[]>users
    esclation_lvl esclation_details[]
  `,
    {
      screen: 'SCN_ESCLATION',
      names: { scenarios_name: 'scenarios_id', scenarios_code: 'scenarios_id.code' },
      lists: `
        scenarios_id mail_config esclation_config department_ids users esclation_lvl esclation_details entity
        scenarios_name scenarios_code
      `,
    },
  ),
  esclationtrigger: table(
    `
    sub_domain user_id>users reporting_id>users task_id>chcklist_tasks subtask_id>chcklist_subtasks
    checklist_id>chcklistmasters case_instance_id>case_instance ticket_id>tickets event_description
    frequency occurance start_date end_date start_time end_time esclation_date esclation_time closed entity_id
  `,
    { body: 'trigger' },
  ),
  slab: table(
    `
    slab_flag range_flag percentage range from to checklist_ids[]>chcklistmasters ticket_ids[]>tickets
    product_flag
  `,
    { screen: 'SCN_SLAB', by: 'active entity' },
  ),
  case_instance: table(
    `
    checklist_id>chcklistmasters checklist_case_id>chcklistmasters particulars description start_date
    start_time status completion_date active
  `,
    {
      screen: 'SCN_CHCK_CASE_BASED',
      body: 'instance',
      title: 'particulars',
      names: {
        created_by: (row) => row.created_by,
        updated_by: (row) => row.updated_by,
        owner: 'created_by',
        // Takes the name of the user who last updated the case, and only while its status is
        // exactly 'Completed', with a capital. For any other status, or if the user is not found,
        // the result is null.
        completed_by: ({ status, updated_by }, records) =>
          status === 'Completed' ? (records.get('users', updated_by)?.name ?? null) : null,
        // Counts the active tasks, whatever their status.
        total_record: (row, records) => tasksOf(row, records).length,
        // Task statuses are compared in lower case, unlike the status of the case above. Of four
        // tasks, let one be inactive and two of the others completed: total_record is 3 and this
        // is 2.
        comp_record: (row, records) =>
          tasksOf(row, records).filter(({ status }) => status === 'completed').length,
        // The latest expected date among the active tasks. Tasks without a date are dropped first,
        // and if none is left, the result is null. The sort compares text, which matches the order
        // of time only for dates written year first with padded numbers: '2024-01-09' comes before
        // '2024-01-10'.
        expected_completion_date: (row, records) =>
          tasksOf(row, records)
            .flatMap(({ expected_date }) => (expected_date ? String(expected_date) : []))
            .sort()
            .at(-1) ?? null,
      },
    },
  ),
  casebased_tasks: table(
    `
    case_instance_id>case_instance checklist_case_id>chcklistmasters checklist_tasks_id>chcklist_tasks
    checklist_subtasks_id>chcklist_subtasks assignes[]>users expected_date expected_time status remarks
    completion_date file_details[] completed_form_data[] users_id>users time_taken_to_close slab_flag
    with_slab without_slab
  `,
    {
      body: 'casebased_task',
      title: 'task_name',
      owner: 'case_instance_id',
      names: {
        assignes_list: 'assignes',
        // The user who closed the task, or its assignees until then.
        user_name: ({ users_id, assignes }, records) =>
          toIds(users_id ?? assignes)
            .flatMap((id) => records.get('users', id)?.name ?? [])
            .join(', '),
        task_name: 'checklist_tasks_id',
        subtask_name: 'checklist_subtasks_id',
        ...FORM,
        // The id belongs to chcklist_subtasks if the definition is a subtask, and to
        // chcklist_tasks otherwise. `||` also turns 0 and empty text into null, which `??` would
        // let through.
        dependent_on: (row, records) => definitionOf(row, records)?.dependent_on || null,
        casebased_id: 'case_instance_id.id',
        checklist_id: 'checklist_case_id.id',
        // The status of all tasks of the case, because some of them depend on others.
        get_dependent_data_list: ({ case_instance_id }, records) =>
          records
            .holding('casebased_tasks', 'case_instance_id', case_instance_id)
            .map(({ checklist_tasks_id, checklist_subtasks_id, status }) => ({
              checklist_tasks_id,
              checklist_subtasks_id: checklist_subtasks_id ?? null,
              status,
            })),
        case_initial_date: 'case_instance_id.start_date',
        case_particulars_name: 'case_instance_id',
        checklist_name: 'checklist_case_id',
      },
    },
  ),
  form_maintenance: table(
    `
    form_name description form_type form_data[] completed_form_data[] checklist_id>chcklistmasters
    checklist_tasks_id>chcklist_tasks checklist_subtasks_id>chcklist_subtasks users[]>users
  `,
    {
      screen: 'SCN_CHCK_FORMS',
      record: 'completed_form_data',
      names: {
        checklist_name: 'checklist_id',
        template_name: 'checklist_id.templatename',
        task_name: 'checklist_tasks_id',
      },
    },
  ),
}
