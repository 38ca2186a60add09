import { $tenant } from '@/frame/requests/http'
import { rowsOrNone } from '@/kit/requests/list-of'
import { identity } from '../employee/find-employee'
import type { ImportedEmployee } from './employee-import'

/** Returns the employees who are not in the server's list of active employees yet. */
async function missing(employees: readonly ImportedEmployee[]) {
  const params = { active: true, entity_id: employees[0]!.entity_id }
  const known = await rowsOrNone<ImportedEmployee>($tenant.get('employee', { params }))
  const stored = new Set(known.map(identity))
  return employees.filter((employee) => !stored.has(identity(employee)))
}

/**
 * Returns a function that saves imported employees in one request. After a failure it first checks who is
 * missing and sends only those, because the response may have been lost after the server saved them.
 */
export function importStorer() {
  let hasFailed = false

  return async function store(all: readonly ImportedEmployee[], progress: (share?: number) => void) {
    const employee = hasFailed ? await missing(all) : all
    if (employee.length === 0) return
    try {
      await $tenant.post(
        'add_employee_multiple_insert',
        { employee },
        { onUploadProgress: (event) => progress(event.progress) },
      )
    } catch (error) {
      hasFailed = true
      const left = await missing(employee).catch(() => employee)
      if (left.length > 0) throw error
    }
  }
}
