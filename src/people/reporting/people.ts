import { fullName } from '@/frame/people/user-name'
import { computed, reactive, watch } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { derivedList, useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { distinctNames } from '@/kit/values/distinct-names'
import { sameId, toId, type Id } from '@/kit/values/ids'

/** An active employee in a pick list. */
export interface Person {
  id: Id
  name: string
  /** 0 or null if the employee reports to no one. */
  reporting_to: Id | null
  /** The TBD position that the employee fills. */
  tbd_id?: Id | null
}

interface EmployeeRow {
  id: Id
  name: string
  last_name?: string | null
  reporting_to?: Id | null
  tbd_id?: Id | null
  empno?: string | null
  /** Number and name, combined by the server. */
  emp_full_upload_name?: string
}

const personOf = (row: EmployeeRow, name = fullName(row)): Person => ({
  id: toId(row.id)!,
  name,
  reporting_to: toId(row.reporting_to),
  tbd_id: row.tbd_id,
})

/** Loads the active employees of the entity, sorted by name. Names that several have include their numbers. */
export async function readPeople(nameOf: (row: EmployeeRow) => string = fullName): Promise<Person[]> {
  const params = { active: true, entity_id: session.text('ENTITY_ID') }
  const employees = await rowsOrNone<EmployeeRow>($tenant.get('employee', { params }))
  const distinctName = distinctNames(employees, nameOf, ({ empno }) => empno)
  return employees.map((row) => personOf(row, distinctName(row))).sort((a, b) => a.name.localeCompare(b.name))
}

/** Lists the active employees of the entity for pick lists. */
export function usePeople(): ListedRows<Person> {
  const { show, ...listed } = useListedRows<Person>('Active employees')
  const readAgain = async () => void (await show(readPeople().then((data) => ({ data: { data } }))))
  readAgain()
  return reactive({ ...listed, readAgain }) as ListedRows<Person>
}

/** Adds the people of the tenant's other companies if `named` contains someone who is not in the list. */
export function withOtherCompanies(people: ListedRows<Person>, named: () => readonly (Id | null)[]) {
  const isHere = (id: Id) => people.rows.some((one) => sameId(one.id, id))
  const isLacking = () => people.count !== undefined && named().some((id) => id && !isHere(id))
  const address = computed(() => (isLacking() ? 'employee?active=true' : ''))
  const everybody = useRecordList<Person, EmployeeRow>(address, { toRow: (row) => personOf(row) })
  watch(address, everybody.readAgain)
  return derivedList(() => [...people.rows, ...everybody.rows], people, everybody)
}
