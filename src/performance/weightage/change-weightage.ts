/*
 * Ends, reactivates or corrects a stored weightage. Ending and reactivating go through
 * changeWithHistory, which also receives a history entry for the given day, while a correction is
 * a plain update of the same record. Only reactivating has conditions, and both are checked
 * against the server before the write.
 */
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { changeShared, refreshed } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { changeWithHistory } from '../change-history'
import { kpisOf, percentOf, readWeightages, type Weightage } from './weightage'

const by = () => ({ updated_by_id: session.number('USER_ID') })
/**
 * The history entry starts and ends on the same day, so it marks the change and not the period of
 * the weightage.
 */
const historyDetails = (day: string) => (updated_by_id: string) => ({
  updated_by_id,
  effective_from: day,
  effective_to: day,
})

/** Ends a weightage on a certain date. */
export const unassignWeightage = ({ id }: Weightage, day: string) =>
  changeWithHistory('set_weightage', id, { ...by(), effective_to: day, active: false }, historyDetails(day))

/** Activates a weightage again, unless the KPI has another one or the employee no longer has the KPI. */
export async function assignWeightage({ id, employee_id, kpi_id }: Weightage, day: string) {
  const kpis = await refreshed([{ kpi_id }], async () =>
    listOf<{ kpi_id: Id }>(await $tenant.get('employee_kpi/multi_filter', { params: kpisOf(employee_id) })),
  )
  // Throwing here leaves the weightage untouched, as nothing has been written yet.
  if (!kpis.some((kpi) => sameId(kpi.kpi_id, kpi_id)))
    throw new FinalError('The employee no longer has this KPI. Assign the KPI first, then its weightage.')
  return changeShared({
    held: [] as Weightage[],
    look: () => readWeightages({ employee_id, kpi_id }),
    // With no weightage found, now is undefined and so is the result, which means no obstacle.
    // Otherwise the text names the percentage of the first one found.
    obstacle: ([now]) =>
      now &&
      `This KPI already has a weightage of ${percentOf(now)} %. Correct it instead of assigning this one.`,
    write: () => changeWithHistory('set_weightage', id, { ...by(), active: true }, historyDetails(day)),
  })
}

/** Updates a weightage without creating a new version. */
export const correctWeightage = (row: Weightage) =>
  $tenant.put(path`set_weightages/${row.id}`, {
    set_weightage: {
      ...by(),
      effective_from: row.effective_from,
      weightage: percentOf(row),
      entity: session.text('ENTITY_ID'),
    },
  })
