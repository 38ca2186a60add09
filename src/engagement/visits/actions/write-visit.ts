import { $tenant } from '@/frame/http'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared } from '@/kit/requests/shared-record'
import { FinalError } from '@/kit/requests/save-failure'
import { alike, sameId, type Id } from '@/kit/values/ids'
import type { attendanceBody, VisitPlan, VisitStatus } from '../visit'

export const changeVisit = (id: Id, clientvisits: object) =>
  $tenant.put(path`clientvisits/${id}`, { clientvisits })

type StoredVisit = VisitPlan & { status: VisitStatus | null }

export const readVisit = async (id: Id) =>
  (await $tenant.get<{ data: StoredVisit }>(path`clientvisits/${id}`)).data.data

/** Why nothing more can be done with a visit. */
const endOfVisit = ({ status }: Pick<StoredVisit, 'status'>) =>
  (status === 'Attended' || status === 'Cancelled') && `This visit is ${status.toLowerCase()} already.`

/** Changes a visit that is still to come; a colleague may have dealt with it meanwhile. */
export const changeOpenVisit = (id: Id, clientvisits: object) =>
  changeShared({
    read: () => readVisit(id),
    obstacle: endOfVisit,
    write: () => changeVisit(id, clientvisits),
  })

type AttendanceBody = ReturnType<typeof attendanceBody>

const storedAttendances = async (entity: string) =>
  listOf<AttendanceBody & { id: Id }>(
    await $tenant.get('visittransaction', { params: { active: true, entity_id: entity } }),
  )

const postAttendance = async (visittransaction: object) =>
  void (await $tenant.post('visittransaction', { visittransaction }))
const changeAttendance = ({ id }: { id: Id }, visittransaction: object) =>
  $tenant.put(path`visittransaction/${id}`, { visittransaction })

const attendanceCreator = () =>
  createOnce({
    find: async ({ visits_id, entity }: AttendanceBody) =>
      (await storedAttendances(entity)).filter((row) => sameId(row.visits_id, visits_id)),
    // A visit has one proof.
    known: () => [],
    create: postAttendance,
    change: changeAttendance,
  })

/** The visits whose proof may be stored already while they still count as scheduled. */
const begun = new Map<Id, ReturnType<typeof attendanceCreator>>()

/**
 * Records that a visit took place: the proof first, then the visit's status. Another try never stores a second proof,
 * wherever it is made.
 */
export async function attendVisit(attendance: AttendanceBody) {
  const { visits_id } = attendance
  let create = begun.get(visits_id)
  if (!create) {
    const end = endOfVisit(await readVisit(visits_id))
    if (end) throw new FinalError(end)
    create = attendanceCreator()
  }
  begun.set(visits_id, create)
  await create(attendance)
  await changeVisit(visits_id, { status: 'Attended' })
  begun.delete(visits_id)
}

type UnplannedBody = Pick<
  AttendanceBody,
  'out_time' | 'entity' | 'comments' | 'status' | 'sat_date' | 'closed_by'
>

/** Stores one attendance without a planned visit, however often its user has to try. */
export const unplannedAttender = () =>
  createOnce({
    find: async (sent: UnplannedBody) =>
      (await storedAttendances(sent.entity)).filter(
        (row) => !row.visits_id && alike(row, sent, 'closed_by', 'sat_date', 'out_time', 'comments'),
      ),
    create: postAttendance,
    change: changeAttendance,
  })
