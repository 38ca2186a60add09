import { $tenant } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared } from '@/kit/requests/shared-record'
import { sameValues, sameId, type Id } from '@/kit/values/ids'
import type { attendanceBody, Visit, VisitPlan, VisitStatus } from '../visit'

export const changeVisit = (id: Id, clientvisits: object) =>
  $tenant.put(path`clientvisits/${id}`, { clientvisits })

type StoredVisit = VisitPlan & { status: VisitStatus | null; created_by?: Id | null }

export const readVisit = async (id: Id) =>
  (await $tenant.get<{ data: StoredVisit }>(path`clientvisits/${id}`)).data.data

/** Returns why a visit can no longer be changed, or false if it can. */
export const settled = ({ status }: Pick<StoredVisit, 'status'>) =>
  (status === 'Attended' || status === 'Cancelled') && `This visit has already been ${status.toLowerCase()}.`

/** Saves something about a visit unless it has been attended or cancelled in the meantime. */
const whileOpen = (visit: Visit, write: () => Promise<unknown>) =>
  changeShared({ held: { status: visit.status }, look: () => readVisit(visit.id), obstacle: settled, write })

export const changeOpenVisit = (visit: Visit, clientvisits: object) =>
  whileOpen(visit, () => changeVisit(visit.id, clientvisits))

type AttendanceBody = ReturnType<typeof attendanceBody>

const storedAttendances = async (entity: string) =>
  listOf<AttendanceBody & { id: Id }>(
    await $tenant.get('visittransaction', { params: { active: true, entity_id: entity } }),
  )

/** Attendances cannot be changed, so their ids are not needed. */
const STORED = { id: 0 }
async function postAttendance(visittransaction: object) {
  await $tenant.post('visittransaction', { visittransaction })
  return STORED
}
const tellUnchanged = () =>
  global_push_toast('warning', 'The attendance was saved as you first sent it, without your later changes.')

const attendanceCreator = () =>
  createOnce({
    find: async ({ visits_id, entity }: AttendanceBody) =>
      (await storedAttendances(entity)).filter((row) => sameId(row.visits_id, visits_id)),
    // A visit has only one attendance.
    known: () => [],
    create: postAttendance,
    change: tellUnchanged,
  })

/** Visits whose attendance may have been saved although their status is still "Scheduled". */
const begun = new Map<Id, ReturnType<typeof attendanceCreator>>()

/**
 * Records that a visit took place: saves the attendance, then the status of the visit. A retry never saves a
 * second attendance, even from another page.
 */
export async function attendVisit(visit: Visit, attendance: AttendanceBody) {
  const create = begun.get(visit.id) ?? attendanceCreator()
  async function write() {
    begun.set(visit.id, create)
    await create(attendance)
    await changeVisit(visit.id, { status: 'Attended' })
    begun.delete(visit.id)
  }
  await (begun.has(visit.id) ? write() : whileOpen(visit, write))
}

type UnplannedBody = Pick<
  AttendanceBody,
  'out_time' | 'entity' | 'comments' | 'status' | 'sat_date' | 'closed_by'
>

/** Returns a function that saves one attendance without a planned visit. Retries do not add a second one. */
export const unplannedAttender = () =>
  createOnce({
    find: async (sent: UnplannedBody) =>
      (await storedAttendances(sent.entity)).filter(
        (row) => !row.visits_id && sameValues(row, sent, 'closed_by', 'sat_date', 'out_time', 'comments'),
      ),
    // No older attendance can match, because no one ends two visits in the same minute.
    known: () => [],
    create: postAttendance,
    change: tellUnchanged,
  })
