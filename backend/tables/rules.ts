import type { Rule } from '../engine/table'

/** Rows that no one can change or remove once they are added. */
const kept = (see: string, add: string): Rule => ({ see, add, change: 'nobody', remove: 'nobody' })

/** Rows that everyone can see. The rights of one screen decide who writes them. */
const setUp = (screen: string): Rule => ({ see: 'all', add: screen, change: screen, remove: screen })

/** Rows that everyone can see. Authors can change and remove their own without further rights. */
const authored = (screen: string): Rule => ({
  see: 'all',
  add: screen,
  change: `${screen}, author`,
  remove: `${screen}, author`,
})

/** Rows that need the right to add or edit. Their authors can always correct and remove them. */
const written = (screen: string, see = 'all'): Rule => ({
  see,
  add: `${screen} add, ${screen} edit`,
  change: `${screen} edit, author`,
  remove: `${screen} edit, author`,
})

/** Rows that only users of this screen, and the people named in `others`, can see. */
const shown = (screen: string, others = ''): Rule => ({
  ...setUp(screen),
  see: [screen, ...others.split(', ').filter(Boolean)].join(', '),
})

/** Users who can see quotations, contracts, deposits, bills and receipts. */
const LIFT_CARE = `SCN_FMS_QUOTATION, SCN_FMS_CONTRACT, SCN_FMS_BILLING, SCN_FMS_RECEIPT, SCN_FMS_OUTSTANDING, SCN_FMS_LIFT,
  SCN_FMS_TICKETS, SCN_FMS_MR_LANDING, approvers, author`

const OF_WALKINS = 'SCN_WLK_RPRT, SCN_WLKN_FEEDBACK_RPRT'
const OF_VISIT =
  'above visits_id.created_by, above visits_id.assign_tome, above visits_id.assign_to_team_member'
const OF_TARGET = 'above set_target_id.emp_id, SCN_PMS_SET_TARGET'
const levels: Rule = { ...written('SCN_PMS_SET_TARGET'), see: OF_TARGET }

/**
 * Who may do what with a table, if the rights of its own screen do not decide it alone. `Rule` in
 * `engine/table.ts` explains the words. Tables that have neither a screen nor a line here follow the row they
 * belong to. If there is none, everyone can read them and administrators can write them.
 */
export const rules: Record<string, Rule> = {
  // Everyone can see these, because pushes are sent to colleagues' devices.
  notification_token: { see: 'all', add: 'all', change: 'self user_id', remove: 'self user_id' },

  chcklistmasters: authored('SCN_CHCK_MY_CHECKLIST'),
  chcklist_tasks: authored('SCN_CHCK_MY_CHECKLIST'),
  chcklist_subtasks: authored('SCN_CHCK_MY_CHECKLIST'),
  // Anyone can assign work to anyone. Only assignees and the people above them can change it.
  assigned_tasks: {
    see: 'above users_id, author, self updated_by, SCN_CHCK_MY_CHECKLIST edit',
    add: 'all',
    change: 'above users_id',
    remove: 'SCN_CHCK_MY_CHECKLIST edit, author',
  },
  reassigned_tasks: kept('above assign_from, above assign_to', 'all'),
  checklist_frequency: written('SCN_CHCK_MY_CHECKLIST'),
  chckvisitFrequency: written('SCN_CHCK_MY_CHECKLIST'),
  // Closing work also ends its reminders, so everyone who can close it can change them.
  esclationtrigger: {
    see: 'above user_id, author, people ticket_id, people case_instance_id, SCN_CHCK_MY_CHECKLIST edit',
    add: 'all',
    change: 'above user_id, author, people ticket_id, people case_instance_id, SCN_CHCK_MY_CHECKLIST edit',
    remove: 'SCN_ESCLATION',
  },
  casebased_tasks: {
    see: 'above assignes, people case_instance_id, SCN_CHCK_CASE_BASED',
    add: 'people case_instance_id, SCN_CHCK_CASE_BASED edit',
    change: 'above assignes, self case_instance_id.created_by, SCN_CHCK_CASE_BASED edit',
    remove: 'self case_instance_id.created_by, SCN_CHCK_CASE_BASED',
  },

  ticket_allocation: {
    see: 'people ticket_id, SCN_TKT_TICKETS',
    add: 'people ticket_id, SCN_TKT_TICKETS edit',
    change: 'people ticket_id, SCN_TKT_TICKETS edit',
    remove: 'SCN_TKT_TICKETS',
  },
  ticket_history: kept('people ticket_id, SCN_TKT_TICKETS', 'people ticket_id, SCN_TKT_TICKETS edit'),
  // Messages without a recipient can be read by everyone involved in the ticket: see `expected_by`.
  ticket_discussion: {
    see: 'self raised_by, self raised_to, self expected_by',
    add: 'self raised_by',
    change: 'self raised_by, self raised_to, self expected_by',
    remove: 'self raised_by',
  },
  minutes_tenant: setUp('SCN_TKT_MEETINGS'),
  meeting_discussion: {
    see: 'people meeting_id, author, SCN_TKT_MEETINGS edit',
    add: 'people meeting_id',
    change: 'author',
    remove: 'author',
  },

  walkins: shown('SCN_WALKINS', OF_WALKINS),
  walkintransactions: {
    see: `SCN_WALKINS, ${OF_WALKINS}`,
    add: 'above walkins_id.created_by, SCN_WALKINS edit',
    change: 'above walkins_id.created_by, author, SCN_WALKINS edit',
    remove: 'above walkins_id.created_by, SCN_WALKINS',
  },
  crm_account: shown('SCN_CRM_ACCOUNTS'),
  client_leads: shown('SCN_LEADS'),
  feedback_answer_result: kept('SCN_WALKINS, SCN_WLKN_FEEDBACK_RPRT', 'SCN_WALKINS'),
  clientvisits: {
    see: 'above created_by, above assign_tome, above assign_to_team_member',
    add: 'SCN_VISITS',
    change: 'above created_by, above assign_tome, above assign_to_team_member',
    remove: 'author, SCN_VISITS',
  },
  visittransaction: {
    see: `above created_by, ${OF_VISIT}`,
    add: `${OF_VISIT}, SCN_VISITS`,
    change: 'above created_by',
    remove: 'author, SCN_VISITS',
  },
  survey_questions: written('SCN_SURVEY'),
  survey_answers: written('SCN_SURVEY', 'SCN_SURVEY'),
  survey_campaigns: written('SCN_SURVEY', 'SCN_SURVEY, self user_id'),
  survey_customer_uploads: written('SCN_SURVEY', 'SCN_SURVEY'),

  emplyoeekpi_history: kept('above employee_id, SCN_PMS_EMPLOYEE_KPI', 'SCN_PMS_EMPLOYEE_KPI edit'),
  setweightage_history: kept('above employee_id, SCN_PMS_SET_WEIGHTAGE', 'SCN_PMS_SET_WEIGHTAGE edit'),
  settarget_history: kept('above emp_id, SCN_PMS_SET_TARGET', 'SCN_PMS_SET_TARGET edit'),
  monthly_target: levels,
  daily_target: levels,
  dynamic_rating: levels,
  expected_target: { ...written('SCN_PMS_SET_TARGET'), see: 'above emp_id, SCN_PMS_SET_TARGET' },
  employee_discussion: {
    see: 'self raised_by, self raised_to',
    add: 'self raised_by',
    change: 'self raised_by',
    remove: 'self raised_by',
  },
  evaluation: {
    see: 'above emp_id, SCN_PMS_EMPLOYEE_KPI',
    add: 'above emp_id',
    change: 'above emp_id',
    remove: 'above emp_id',
  },
  idp: shown('SCN_IDP', 'above employee_id, self assigned_users, author'),
  // These rows contain complete employee records, so not everyone can see them.
  employee_histories: shown('SCN_EMPLOYEE', 'above employee_id'),
  // Settings for the whole tenant, such as whose ratings count.
  tenant_masters: setUp('SCN_APPRAISAL_SET_APPRAISAL_CYCLE'),
  // The right to see these lists is enough to change and remove their entries.
  kpi_type: { ...setUp('SCN_KPI_TYPE landing'), add: 'SCN_KPI_TYPE' },
  target_type: { ...setUp('SCN_TARGET_TYPE landing'), add: 'SCN_TARGET_TYPE' },

  // Only users whose screens show these company figures can see them.
  customer_target: {
    ...setUp('SCN_CUSTOMER_TARGET'),
    see: 'SCN_CUSTOMER_TARGET, SCN_CUSTOMER_TARGET_REPORT, above employee_id',
  },
  budget: { ...setUp('SCN_BUDGET'), see: 'SCN_BUDGET' },
  budget_entry: written('SCN_BUDGET', 'SCN_BUDGET'),
  history_budget_entry: kept('SCN_BUDGET', 'SCN_BUDGET add, SCN_BUDGET edit'),
  actual: { ...setUp('SCN_ACTUAL'), see: 'SCN_ACTUAL' },
  actual_entry: written('SCN_ACTUAL', 'SCN_ACTUAL'),
  history_actual_entry: kept('SCN_ACTUAL', 'SCN_ACTUAL add, SCN_ACTUAL edit'),
  strategy_status: written('SCN_STRATEGY', 'SCN_STRATEGY'),
  business_targets: { ...setUp('SCN_PLANNING landing'), see: 'SCN_PLANNING, SCN_BUSINESS_REPORT' },
  business_actuals: { ...setUp('SCN_PLANNING landing'), see: 'SCN_PLANNING, SCN_BUSINESS_REPORT' },

  buisness_plan: shown('SCN_PLANNING', 'SCN_STRATEGY, SCN_BUSINESS_REPORT'),
  set_strategys: shown('SCN_STRATEGY', 'SCN_PLANNING, SCN_BUSINESS_REPORT'),

  production: { ...setUp('SCN_JEWELLERY_DASHBOARD'), see: 'SCN_JEWELLERY_DASHBOARD' },
  sales_stock: kept('SCN_SALES_DASHBOARD, SCN_SALES_DASHBOARD_HESTREL', 'nobody'),

  fms_ticket_detail_allocation: {
    see: 'people ticket_id, SCN_FMS_TICKETS',
    add: 'people ticket_id, SCN_FMS_TICKETS edit',
    change: 'above assigned_to, SCN_FMS_TICKETS edit',
    remove: 'SCN_FMS_TICKETS',
  },
  fmsticket_detail_history: {
    see: 'SCN_FMS_TICKETS',
    add: 'SCN_FMS_TICKETS landing',
    change: 'SCN_FMS_TICKETS edit',
    remove: 'nobody',
  },
  checkpoints: {
    see: 'SCN_FMS_TICKETS',
    add: 'people ticket_id, SCN_FMS_TICKETS edit',
    change: 'above users_id, SCN_FMS_TICKETS edit',
    remove: 'SCN_FMS_TICKETS',
  },
  fms_attendance: { see: 'above user_id', add: 'self user_id', change: 'above user_id', remove: 'nobody' },
  policy_spare: written('SCN_FMS_POLICY_TYPE'),
  tpn_number: written('SCN_FMS_LIFT'),

  quotation_details: shown('SCN_FMS_QUOTATION', LIFT_CARE),
  contract_details: shown('SCN_FMS_CONTRACT', LIFT_CARE),
  deposits: shown('SCN_FMS_CONTRACT', LIFT_CARE),
  billing_details: shown('SCN_FMS_BILLING', LIFT_CARE),
  receipt: shown('SCN_FMS_RECEIPT', LIFT_CARE),

  item_code_setting: setUp('SCRN_ITEM'),
  item_field_config: setUp('SCRN_ITEM'),
  tax_agency: setUp('SCRN_TAX_RATE'),
  // The right to see the tree of storage places is enough to change it.
  ware_house: setUp('SCRN_WAREHOUSE landing'),
  in_complete_item: written('SCRN_ITEM_UPLOAD'),
  po_excel_upload: written('SCRN_ITEM_UPLOAD'),
}

/** The people involved in a ticket, meeting or case. "part/field" is a field of its parts. */
export const people: Record<string, string> = {
  tickets: 'raised_by person_incharge assigned_to service_id.person_incharge',
  meeting: 'created_by user_ids',
  case_instance: 'created_by casebased_tasks/assignes',
  ticket_detail: 'created_by assigned_by fms_ticket_detail_allocation/assigned_to',
}
