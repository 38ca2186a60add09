/*
 * Gathers what is needed to turn the names in an uploaded sheet into ids, and posts the resulting
 * assignments in bulk. Six reads run in parallel, each limited to the entity of the session. Their
 * rows are then reshaped into one lookup object of named records, workplaces and existing pairs.
 */
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { Named } from '@/frame/masters/named-records'
import type { Assignment } from './assignment'
import type { AssignmentLookups } from './assignment-upload'

interface Person {
  id: Id
  name: string
  last_name: string | null
  emp_full_upload_name: string | null
}

interface Placed {
  id: Id
  department: Id | null
  subdepartment: Id | null
}

/** Loads the existing assignments, and the records that an uploaded sheet refers to by name. */
export async function readAssignmentLookups(): Promise<AssignmentLookups> {
  const entity_id = session.text('ENTITY_ID')
  const read = <Row>(table: string) =>
    rowsOrNone<Row>($tenant.get(path`${table}?active=true&entity_id=${entity_id}`))
  // These words stand for filters without a selection, so employees of every department are asked
  // for.
  const everywhere = { department_id: 'no_department_id', subdepartment_id: 'no_subdepartment_id', entity_id }
  const all = { ...everywhere, employee_id: 'no_employee_id', kpi_id: 'no_kpi_id', checked: true }
  // Results are matched to names by position, so both lists must keep the same order.
  const [departments, subdepartments, people, kpis, staff, pairs] = await Promise.all([
    read<Named>('department'),
    read<Named>('subdepartment'),
    read<Person>('employee'),
    read<{ id: Id; kpi_name: string; kpi_name_with_code: string }>('tbl_kpi_additions'),
    // The list of employees above does not contain the ids of their departments.
    rowsOrNone<Placed>($tenant.get('employees/filter_by_department_settarget', { params: everywhere })),
    rowsOrNone<Assignment>($tenant.get('multi_employee_kpi_filter', { params: all })),
  ])
  // Employees and KPIs appear twice under the same id, once for each spelling a sheet may use. A
  // null last name is dropped before joining, which avoids a trailing space.
  return {
    departments,
    subdepartments,
    employees: people.flatMap(({ id, name, last_name, emp_full_upload_name }) => [
      { id, name: [name, last_name].filter(Boolean).join(' ') },
      { id, name: emp_full_upload_name },
    ]),
    kpis: kpis.flatMap(({ id, kpi_name, kpi_name_with_code }) => [
      { id, name: kpi_name },
      { id, name: kpi_name_with_code },
    ]),
    places: staff.map(({ id, department, subdepartment }) => ({
      employee_id: id,
      department_id: department,
      subdepartment_id: subdepartment,
    })),
    pairs,
  }
}

export const uploadAssignments = (employee_kpi: object[]) =>
  $tenant.post('employee_kpis_bulk', { employee_kpi })
