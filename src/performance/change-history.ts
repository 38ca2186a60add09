import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

/** Records whose changes are noted in a history of their own, with the fields that it takes from the changed record. */
const histories = {
  employee_kpi: {
    address: 'employee_kpis',
    history: 'emplyoeekpi_history',
    wrapper: 'emplyoee_kpi_history',
    key: 'empkpi_id',
    fields: ['department_id', 'employee_id', 'kpi_id', 'effective_from', 'effective_to', 'updated_date'],
  },
  set_weightage: {
    address: 'set_weightages',
    history: 'setweightage_history',
    wrapper: 'set_weightage__history',
    key: 'set_weightage_id',
    fields: ['department_id', 'employee_id', 'kpi_id', 'weightage'],
  },
}

/**
 * Changes a record and then notes the change, without waiting for that: a missing line in the history is no reason to
 * trouble anybody.
 */
export async function changeWithHistory(
  kind: keyof typeof histories,
  id: Id,
  changes: object,
  noted: (user: string) => object,
): Promise<void> {
  const { address, history, wrapper, key, fields } = histories[kind]
  const { data } = await $tenant.put(path`${address}/${id}`, { [kind]: changes })
  const changed = data.data as Record<string, unknown>
  const row = {
    [key]: changed.id,
    subdepartment_id: changed.sub_department_id ?? null,
    ...Object.fromEntries(fields.map((field) => [field, changed[field] ?? null])),
    entity: session.text('ENTITY_ID'),
    ...noted(session.text('USER_ID')),
  }
  $tenant.post(history, { [wrapper]: row }).catch((error) => logFailure('History of a change', error))
}
