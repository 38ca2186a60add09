import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { refreshed } from '@/kit/requests/shared-record'
import { sameValues, sameId, type Id } from '@/kit/values/ids'
import { switchOff } from '../../switch-off'
import { periodKey } from './period'
import { isRatedByOthers, isSubmitted, type RatedRow } from './rated-rows'
import type { RaterKey } from './raters'

type PeriodKey = ReturnType<typeof periodKey>

/** Returns the record to save for a KPI. Status 1 submits the rating. Submitted ratings keep this status. */
const record = (row: RatedRow, key: RaterKey, status: 0 | 1, emp_id: Id, period: PeriodKey) => ({
  emp_id,
  kpi_id: row.kpi_id,
  dept_id: row.department_id,
  sub_debpt_id: row.subdepartment_id,
  uom_id: row.uom_id,
  targettype_id: row.targettype_id,
  kpitype_id: row.kpi_type_id,
  [`${key}_rating`]: row[`${key}_rating`],
  [`${key}_remarks`]: row[`${key}_remarks`],
  [`${key}_status`]: isSubmitted(row, key) ? 1 : status,
  set_weightage: row.set_weightage_original,
  [`${key}_weightage`]: row[`${key}_weightage`],
  ...(key === 'self' ? { actual: row.actual_Achive_Value, target: row.baseTargetForRating } : {}),
  year: period.year,
  app_type: period.apptype,
  app_flag: period.appflag,
  entity: session.text('ENTITY_ID'),
})

const post = (emp_appraisal_details: object) =>
  $tenant.post('emp_appraisal_details', { emp_appraisal_details })

/** Saves the ratings of one rater. Updates the records that `known` contains, and adds the others. */
async function storeRatings(
  key: RaterKey,
  rows: readonly RatedRow[],
  known: readonly RatedRow[],
  status: 0 | 1,
  employee: Id,
  period: PeriodKey,
) {
  const { failed } = await sendAll(rows, (row): Promise<unknown> => {
    const emp_appraisal_details = record(row, key, status, employee, period)
    const id = known.find(({ kpi_id }) => sameId(kpi_id, row.kpi_id))?.emp_App_Details_id
    return id
      ? $tenant.put(path`emp_appraisal_details/${id}`, { emp_appraisal_details })
      : post(emp_appraisal_details)
  })
  if (failed.length) throw failed[0]!.error
}

/**
 * Saves the ratings of the period. `now` contains them as they are saved. If no one else has rated yet, the new
 * records replace the previous ones; `begun` is called once those are deactivated. Otherwise the records are only
 * updated, because they also contain the ratings of others.
 */
export async function saveSelfRating(
  rows: readonly RatedRow[],
  now: readonly RatedRow[],
  status: 0 | 1,
  employee: Id,
  period: PeriodKey,
  begun: () => void,
) {
  if (isRatedByOthers(now)) return storeRatings('self', rows, now, status, employee, period)
  const params = { ...period, entity_id: session.text('ENTITY_ID'), employee_id: employee }
  await switchOff('updatefalse_emp_appraisal_details', params)
  begun()
  const { failed } = await sendAll(rows, (row) => post(record(row, 'self', status, employee, period)))
  if (failed.length) throw failed[0]!.error
}

/** Whether all self-ratings were submitted as sent, although the response may have been lost. */
export const hasArrived = (rows: readonly RatedRow[], stored: readonly RatedRow[]) =>
  rows.every((row) =>
    stored.some(
      (one) =>
        isSubmitted(one, 'self') &&
        sameValues(one, row, 'kpi_id', 'self_rating', 'self_weightage', 'self_remarks'),
    ),
  )

/**
 * Returns a function that saves the ratings of an appraiser or the reviewer. It first loads the ids of the records:
 * the employee may have replaced them since the page was opened, and a failed attempt may have created some.
 */
export function raterSave(key: RaterKey, employee: Id, period: PeriodKey, read: () => Promise<RatedRow[]>) {
  let sent: readonly RatedRow[] | null = null
  return async (rows: readonly RatedRow[], status: 0 | 1) => {
    const now = rows === sent ? await read() : await refreshed<RatedRow[]>([], read)
    sent = rows
    await storeRatings(key, rows, [...now, ...rows], status, employee, period)
  }
}
