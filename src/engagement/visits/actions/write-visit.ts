import { $tenant } from '@/frame/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import type { attendanceBody } from '../visit'

export const changeVisit = (id: Id, clientvisits: object) =>
  $tenant.put(path`clientvisits/${id}`, { clientvisits })

type AttendanceBody = ReturnType<typeof attendanceBody>

async function findAttendance({ visits_id, entity }: AttendanceBody) {
  const stored = await $tenant.get('visittransaction', { params: { active: true, entity_id: entity } })
  return listOf<{ visits_id: Id }>(stored).find((row) => sameId(row.visits_id, visits_id))
}

/** Records that visits took place: the proof first, then the visit's status. Another try never stores a second proof. */
export function visitAttender() {
  const creators = new Map<Id, ReturnType<typeof attendanceCreator>>()
  return async (visittransaction: AttendanceBody) => {
    const { visits_id } = visittransaction
    const create = creators.get(visits_id) ?? attendanceCreator()
    creators.set(visits_id, create)
    await create(visittransaction)
    await changeVisit(visits_id, { status: 'Attended' })
  }
}

const attendanceCreator = () =>
  createOnce(findAttendance, async (visittransaction) => {
    const { data } = await $tenant.post('visittransaction', { visittransaction })
    return data.data as { visits_id: Id }
  })
