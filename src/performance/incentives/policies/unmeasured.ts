/*
 * Finds which employee and KPI pairs lack an assignment by loading the holders of the KPIs
 * concerned and comparing them with the pairs.
 */
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import type { Id } from '@/kit/values/ids'

interface Pair {
  emp_id: Id
  kpi_id: Id
}

/** Returns the pairs in which the employee does not have the KPI, or none if this cannot be loaded. */
export async function unmeasured<One extends Pair>(pairs: readonly One[]): Promise<One[]> {
  // The employee filter stays open, so one request covers all pairs. Each KPI is sent once,
  // however many pairs share it.
  const params = {
    department_id: 'no_department_id',
    subdepartment_id: 'no_subdepartment_id',
    employee_id: 'no_employee_id',
    kpi_id: [...new Set(pairs.map(({ kpi_id }) => kpi_id))],
    checked: true,
    entity_id: session.text('ENTITY_ID'),
  }
  try {
    const held = await rowsOrNone<{ employee_id: Id; kpi_id: Id }>(
      $tenant.get('multi_employee_kpi_filter', { params }),
    )
    // The space keeps ids apart: 1 and 23 must not equal 12 and 3.
    const measured = new Set(held.map((row) => `${row.employee_id} ${row.kpi_id}`))
    return pairs.filter(({ emp_id, kpi_id }) => !measured.has(`${emp_id} ${kpi_id}`))
  } catch (error) {
    logFailure('KPIs of employees', error)
    return []
  }
}
