/*
 * Requests the active users of a set of departments within the session's entity, either once as
 * plain ids or as a list for a field. Both ways share one address and send the departments as
 * `dept_id`.
 */
import type { Ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

interface Member extends NamedRecord {
  department_name: string | null
}

/**
 * "Asha" in "Sales" becomes "Asha, Sales". Without a department name the filter leaves "Asha",
 * with no trailing comma.
 */
const withPlace = (member: Member) => ({
  ...member,
  name_and_department: [member.name, member.department_name].filter(Boolean).join(', '),
})

/**
 * A function, so that the entity is read at each request and not once on import.
 */
const membersOf = () => path`users_gets/department?active=true&entity_id=${session.text('ENTITY_ID')}`

/** Loads the ids of the active users in these departments. */
export async function readPeopleOf(departments: readonly Id[]) {
  const members = $tenant.get(membersOf(), { params: { dept_id: departments } })
  return (await rowsOrNone<NamedRecord>(members)).map(({ id }) => id)
}

/** The active users in these departments. Call `readAgain` after the departments have changed. */
export const usePeopleOf = (departments: Readonly<Ref<Id[]>>) =>
  useRecordList(() => (departments.value.length ? membersOf() : ''), {
    params: () => ({ dept_id: departments.value }),
    toRow: withPlace,
    waitsFor: 'Choose a department first',
  })
