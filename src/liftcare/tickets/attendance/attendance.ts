import { exactPosition, type Position } from '@/frame/places/device-position'
import { $http, $tenant } from '@/frame/requests/http'
import { addressOfPosition } from '@/frame/places/position-address'
import { global_push_toast } from '@/kit/messages/toast'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { FinalError, ExplainedError } from '@/kit/requests/save-failure'
import { dayjs, today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { isKnown, isWithinSite, type Place } from '../site'

/** A technician's working day: when it began and ended, and where it began. */
export interface Attendance {
  id: Id
  in_time: string
  out_time: string | null
  location: string | null
}

export type Whereabouts = 'branch' | 'lift' | 'others'

export const readAttendance = async (userId: number, day: string): Promise<Attendance | null> =>
  (await rowsOrNone<Attendance>($http.get(path`get_visits_data/${userId}/${day}`)))[0] ?? null

/**
 * Loads where the user usually begins: the branch, unless their own record names a different place of work.
 */
export async function readWorkplace(userId: number): Promise<Place> {
  const [branch, [place]] = await Promise.all([
    $tenant.get(path`get_logged_emp_desig_dtls/${userId}`),
    rowsOrNone<Place & { primary_work_location: unknown }>(
      $http.get(path`employee_location_details/${userId}`),
    ),
  ])
  return place && isOn(place.primary_work_location) && isKnown(place) ? place : (branch.data.data as Place)
}

export const readLiftPlace = async (liftId: Id): Promise<Place> =>
  (await rowsOrNone<Place>($tenant.get(path`get_lift_data_coordinates/${liftId}`)))[0] ?? {
    latitude: null,
    longitude: null,
  }

const missing = {
  branch: 'Please add location to the branch. Until then, choose "Others".',
  lift: 'Please add location to the selected lift',
}

/** Returns the position and address of the device. Throws if it is not at the given branch or lift. */
export async function locate(
  where: Whereabouts,
  place: Place | null,
): Promise<Position & { address: string }> {
  const { latitude, longitude } = await exactPosition().catch((error: Error) => {
    throw new ExplainedError(error.message)
  })
  if (where !== 'others') {
    if (!place || !isKnown(place)) throw new FinalError(missing[where])
    if (!isWithinSite({ latitude, longitude }, place))
      throw new ExplainedError("Your current location doesn't match with work location")
  }
  const refused = (message: string) => global_push_toast('error', message)
  return { latitude, longitude, address: (await addressOfPosition(latitude, longitude, refused)) ?? '' }
}

const now = () => dayjs().format('HH:mm:ss')
const shown = (time: string) => dayjs(`${today()} ${time}`).format('h:mm A')

export async function checkIn(
  userId: number,
  where: Whereabouts,
  liftId: Id | null,
  at: Awaited<ReturnType<typeof locate>>,
) {
  const in_time = now()
  const fms_attendance = {
    user_id: userId,
    in_time,
    location: at.address,
    visit_date: today(),
    latitude: String(at.latitude),
    longitude: String(at.longitude),
    branch_flag: where === 'branch',
    lift_flag: where === 'lift',
    others_flag: where === 'others',
    lift_id: where === 'lift' ? liftId : 0,
  }
  await $http.post('/fms_attendance', { fms_attendance })
  return `Checked-In at ${shown(in_time)}`
}

export async function checkOut(id: Id, at: Awaited<ReturnType<typeof locate>>) {
  const attendOutTime = now()
  const update_visits_data = {
    attendOutTime,
    location_out: at.address,
    latitude_out: String(at.latitude),
    longitude_out: String(at.longitude),
  }
  await $http.put(path`/update_visits_data/${id}`, { update_visits_data })
  return `Checked-Out at  ${shown(attendOutTime)}`
}
