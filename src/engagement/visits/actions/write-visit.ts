import { $tenant } from '@/frame/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import type { attendanceBody } from '../visit'

export const changeVisit = (id: Id, clientvisits: object) =>
  $tenant.put(path`clientvisits/${id}`, { clientvisits })

type AttendanceBody = ReturnType<typeof attendanceBody>

const storedAttendances = async (entity: string) =>
  listOf<AttendanceBody>(
    await $tenant.get('visittransaction', { params: { active: true, entity_id: entity } }),
  )

const findAttendance = async ({ visits_id, entity }: AttendanceBody) =>
  (await storedAttendances(entity)).find((row) => sameId(row.visits_id, visits_id))

async function postAttendance(visittransaction: object) {
  const { data } = await $tenant.post('visittransaction', { visittransaction })
  return data.data as object
}

/** The visits whose proof may be stored already while they still count as scheduled. */
const begun = new Map<Id, ReturnType<typeof createOnce<AttendanceBody, object>>>()

/**
 * Records that a visit took place: the proof first, then the visit's status. Another try never stores a second proof,
 * wherever it is made.
 */
export async function attendVisit(attendance: AttendanceBody) {
  const { visits_id } = attendance
  const create = begun.get(visits_id) ?? createOnce(findAttendance, postAttendance)
  begun.set(visits_id, create)
  await create(attendance)
  await changeVisit(visits_id, { status: 'Attended' })
  begun.delete(visits_id)
}

type UnplannedBody = Pick<
  AttendanceBody,
  'out_time' | 'entity' | 'comments' | 'status' | 'sat_date' | 'closed_by'
>

const findUnplanned = async (sent: UnplannedBody) =>
  (await storedAttendances(sent.entity)).find(
    (row) =>
      !row.visits_id &&
      (['closed_by', 'sat_date', 'out_time', 'comments'] as const).every((field) =>
        sameId(row[field], sent[field]),
      ),
  )

/** Stores one attendance without a planned visit, however often its user has to try. */
export const unplannedAttender = () => createOnce<UnplannedBody, object>(findUnplanned, postAttendance)
