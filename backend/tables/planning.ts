/*
 * Declares the tables for company planning: objectives and strategies, business goals with their
 * targets and results, and yearly budgets beside actual figures. Budget and actual have the same
 * structure, a plan for each year, its lines with monthly amounts, and copies of those lines. Two
 * helpers and a shared list of fields keep both sides alike. Lines and copies point to their plan
 * through `type`, which holds its id.
 */
import { table } from '../engine/schema'

/** A company's budget for a year, or its actual figures. The amounts are in separate tables. */
const yearPlan = (screen: string) =>
  table('company fin_year name_id>division flag', {
    screen,
    names: { name: 'name_id', created_by_name: 'created_by', updated_by_name: 'updated_by' },
    blank: true,
  })

/** The fields of one line, with an amount for each month. */
const AMOUNTS = 'flag sno particular apr may jun jul aug sep oct nov dec jan feb mar total'

/** Copies of the lines of a plan, saved each time they are opened for editing. */
const copies = (of: string) =>
  table(`type>${of} ${AMOUNTS}`, {
    owner: 'type',
    by: 'type',
    order: 'id',
    lists: `type ${AMOUNTS} inserted_at`,
  })

/**
 * The helpers and `AMOUNTS` must stay above this object, because they are used while it is built.
 * A field added to `AMOUNTS` appears in four tables at once, the entries and the copies of both
 * budget and actual, and also in the lists of the copies. The entries have further fields, such as
 * `expense` and `assets`, which the copies do not declare.
 */
export const planning = {
  objectives: table('name', { screen: 'SCN_OBJECTIVE', body: 'objective' }),
  strategys: table('name', { screen: 'SCN_STRATEGY_GROUP', body: 'strategy' }),
  set_strategys: table(
    `
    objectives_id>objectives strategys_id>strategys goal_ids[]>buisness_plan description start_date
    end_date department_id>department budget
  `,
    {
      screen: 'SCN_STRATEGY',
      body: 'set_strategy',
      names: {
        goal_ids_list: 'goal_ids',
        objective_name: 'objectives_id',
        strategy_name: 'strategys_id',
        responsible_dep: 'department_id',
      },
    },
  ),
  strategy_status: table('set_strategys_id>set_strategys date description', {
    owner: 'set_strategys_id',
    by: 'set_strategys_id entity_id',
    names: { created_by_name: 'created_by' },
  }),
  buisness_plan: table('goal uom_id>uom kpi_type_id[]>tbl_kpi_additions department_id>department period', {
    screen: 'SCN_PLANNING',
    body: 'planning',
    names: { uom_name: 'uom_id', kpi_type_list: 'kpi_type_id', dept_name: 'department_id' },
  }),
  business_targets: table('goal_id>buisness_plan dept_id>department year month monthly value', {
    body: 'business_target',
    owner: 'goal_id',
    closed: true,
  }),
  business_actuals: table(
    `
    goal_id>buisness_plan dept_id>department set_target_id>business_targets year month monthly value
    actual_value
  `,
    { body: 'business_actual', owner: 'goal_id', closed: true },
  ),
  budget: yearPlan('SCN_BUDGET'),
  budget_entry: table(`type>budget ${AMOUNTS} expense assets liabilities fin_year name_id company`, {
    owner: 'type',
  }),
  history_budget_entry: copies('budget'),
  actual: yearPlan('SCN_ACTUAL'),
  actual_entry: table(`type>actual ${AMOUNTS} expense assets liabilities fin_year name_id company`, {
    owner: 'type',
  }),
  history_actual_entry: copies('actual'),
}
