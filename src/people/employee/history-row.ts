import { sameId, type Id } from '@/kit/values/ids'
import type { EmployeeForm, EmployeeRecord } from './employee-form'

/** Returns the reporting line that a save has ended, or null if there was none or it continues. */
export function historyRow(
  loaded: EmployeeRecord,
  saved: EmployeeRecord,
  form: Pick<EmployeeForm, 'effectivefrom'>,
) {
  const before = loaded.reporting_to as Id | null
  if (!loaded.effectivefrom || sameId(before, saved.reporting_to as Id | null)) return null
  const { id, ...fields } = saved
  return {
    ...fields,
    employee_id: id,
    reporting_to: before,
    effectivefrom: loaded.effectivefrom,
    effectiveto: form.effectivefrom,
    reporting_from: form.effectivefrom,
  }
}
