import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

/** Records that have a history table, and the fields that are copied into it. */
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

/** Changes a record, then adds an entry to its history in the background. Errors there are only logged. */
export async function changeWithHistory(
  kind: keyof typeof histories,
  id: Id,
  changes: object,
  historyDetails: (user: string) => object,
): Promise<void> {
  const { address, history, wrapper, key, fields } = histories[kind]
  const { data } = await $tenant.put(path`${address}/${id}`, { [kind]: changes })
  const changed = data.data as Record<string, unknown>
  const row = {
    [key]: changed.id,
    subdepartment_id: changed.sub_department_id ?? null,
    ...Object.fromEntries(fields.map((field) => [field, changed[field] ?? null])),
    entity: session.text('ENTITY_ID'),
    ...historyDetails(session.text('USER_ID')),
  }
  $tenant.post(history, { [wrapper]: row }).catch((error) => logFailure('History of a change', error))
}
