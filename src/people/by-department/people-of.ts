import type { Ref } from 'vue'
import { useRecordList, type NamedRecord } from '@/frame/record-list'
import { session } from '@/frame/session'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

interface Member extends NamedRecord {
  department_name: string | null
}

const withPlace = (member: Member) => ({
  ...member,
  name_and_department: [member.name, member.department_name].filter(Boolean).join(', '),
})

/** The active people of the departments; read again when those have changed. */
export const usePeopleOf = (departments: Readonly<Ref<Id[]>>) =>
  useRecordList(
    () =>
      departments.value.length
        ? path`users_gets/department?active=true&entity_id=${session.text('ENTITY_ID')}`
        : '',
    { params: () => ({ dept_id: departments.value }), toRow: withPlace },
  )
