import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import { changeShared } from '@/kit/requests/shared-record'
import { changeWithHistory } from '../change-history'
import { percentOf, readWeightages, type Weightage } from './weightage'

const by = () => ({ updated_by_id: session.number('USER_ID') })
const noted = (day: string) => (updated_by_id: string) => ({
  updated_by_id,
  effective_from: day,
  effective_to: day,
})

/** Lets a KPI count no more for somebody. */
export const unassignWeightage = ({ id }: Weightage, day: string) =>
  changeWithHistory('set_weightage', id, { ...by(), effective_to: day, active: false }, noted(day))

/** Lets it count again as it did, unless the KPI has got another weight since. */
export const assignWeightage = ({ id, employee_id, kpi_id }: Weightage, day: string) =>
  changeShared({
    held: [] as Weightage[],
    look: () => readWeightages({ employee_id, kpi_id }),
    obstacle: ([now]) =>
      now &&
      `This KPI counts ${percentOf(now)} % already. Correct that weight in place of assigning this one.`,
    write: () => changeWithHistory('set_weightage', id, { ...by(), active: true }, noted(day)),
  })

/** Corrects a weightage where it stands. */
export const correctWeightage = (row: Weightage) =>
  $tenant.put(path`set_weightages/${row.id}`, {
    set_weightage: {
      ...by(),
      effective_from: row.effective_from,
      weightage: percentOf(row),
      entity: session.text('ENTITY_ID'),
    },
  })
