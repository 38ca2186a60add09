import type { Call, Calls } from '../../engine/call'
import { Refusal } from '../../engine/refusal'
import { unguarded } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toBoolean } from '../../engine/values'
import { change } from '../../mechanisms/change'
import {
  type Asked,
  JUDGEMENTS,
  type Rater,
  raters,
  RATERS,
  ratersOf,
  settle,
} from '../../mechanisms/performance/rated-kpis'
import { isFilled } from '../../mechanisms/performance/rated-periods'
import { addRow, changeRow } from '../../mechanisms/write'
import { findTable } from '../../tables'

const ratings = findTable('emp_appraisal_details')
/** Writable without access rules, because the employee's record decides who rates, not the roles. */
const rated = unguarded(ratings)

/** Ratings of KPIs, by the employee first and then by one rater after the other. */
export const ratingCalls: Calls = {
  'GET updatefalse_emp_appraisal_details': (call) => {
    const employee = call.records.get('employee', call.query.one('employee_id'))
    if (!employee || !isRater(call, employee, 'self'))
      throw new Refusal(403, 'These are not your own ratings.')
    return change('emp_appraisal_details', {
      by: 'year apptype=app_type appflag=app_flag entity_id employee_id=emp_id',
      where: { active: true },
      set: { active: false },
    })(call)
  },
  'POST emp_appraisal_details': (call) => {
    checkRater(call)
    const row = addRow(call, rated, call.body)
    settle(call.records, row)
    return { data: row }
  },
  'PUT emp_appraisal_details/:id': (call) => {
    const sent = checkRater(call)
    const stored = call.records.need('emp_appraisal_details', call.path.id)
    if (['emp_id', 'kpi_id', 'year', 'app_type', 'app_flag'].some((name) => !same(sent[name], stored[name])))
      throw new Refusal(422, 'A rating cannot be moved to another employee, KPI or period.')
    const row = changeRating(call, stored.id)
    settle(call.records, row)
    return { data: row }
  },
}

export const periodOf = ({ query }: Call): Asked => ({
  emp_id: query.one('employee_id'),
  year: query.one('year'),
  app_type: query.one('apptype'),
  app_flag: query.one('appflag'),
})

/** Whether the signed-in user has this role in the rating of an employee. */
export const isRater = ({ records, user }: Call, employee: Row, key: Rater) => {
  const { emp_ref_no } = user.record
  const own = emp_ref_no ? records.holding('employee', 'refno', emp_ref_no) : []
  return own.some(({ id }) => same(id, employee[RATERS[key]]))
}

/** Returns the rating sent. Throws if it contains ratings of a role that the user does not have. */
function checkRater(call: Call) {
  const sent = (call.body.emp_appraisal_details ?? {}) as Record<string, unknown>
  const employee = call.records.get('employee', sent.emp_id)
  const keys = raters.filter((key) => Object.keys(sent).some((name) => name.startsWith(`${key}_`)))
  if (!employee || !keys.length || keys.some((key) => !isRater(call, employee, key)))
    throw new Refusal(403, 'You do not have permission to enter this rating.')
  if (sent.active !== undefined && !toBoolean(sent.active))
    throw new Refusal(422, 'A rating cannot be withdrawn.')
  checkTurn(call, employee, keys, sent)
  return sent
}

/**
 * Changes a rating that has not been submitted. A submitted one may be sent again unchanged, because the
 * first response may have been lost.
 */
function changeRating(call: Call, id: number) {
  const sent = call.body.emp_appraisal_details as Record<string, unknown>
  const stored = call.records.need('emp_appraisal_details', id)
  const isSubmitted = raters.some(
    (key) => sent[`${key}_rating`] !== undefined && Number(stored[`${key}_status`]) === 1,
  )
  const isChanged = [...JUDGEMENTS, 'set_weightage'].some(
    (name) => sent[name] !== undefined && !same(stored[name], sent[name]),
  )
  if (isSubmitted && isChanged)
    throw new Refusal(422, 'This rating has already been submitted, and can no longer be changed.')
  return changeRow(call, rated, id, call.body)
}

/** Throws if a previous rater has not submitted yet. */
function checkTurn({ records }: Call, employee: Row, keys: Rater[], sent: Record<string, unknown>) {
  const { emp_id, year, app_type, app_flag } = sent
  const rows = records.where('emp_appraisal_details', { emp_id, year, app_type, app_flag, active: true })
  const order = ratersOf(records, employee)
  const earlier = keys.flatMap((key) => order.slice(0, Math.max(order.indexOf(key), 0)))
  // KPIs that were assigned later may lack the earlier ratings, so they are left out.
  const isDone = (key: Rater) => {
    const stages = rows.map((row) => row[`${key}_status`]).filter(isFilled)
    return stages.length > 0 && stages.every((status) => Number(status) === 1)
  }
  if (!earlier.every(isDone)) throw new Refusal(422, 'A previous rating has not been submitted yet.')
}
