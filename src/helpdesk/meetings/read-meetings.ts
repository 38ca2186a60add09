import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { stillListed } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import type { Meeting, MeetingRule } from './meeting'

/** Returns the address and parameters for loading the user's meetings. */
export const ownMeetings = ({ entity, user } = currentOrigin()) => ({
  address: 'get_meeting_lists',
  params: { entity_id: entity, user_id: user },
})

/** Returns the address and parameters for loading the required meetings. */
export const meetingRules = () => ({
  address: 'minutes_startutory_dataset',
  params: { id: 'noId', date: today(), entity_id: session.text('ENTITY_ID') },
})

const read = async <Stored>({ address, params }: { address: string; params: object }) =>
  listOf<Stored>(await $tenant.get(address, { params }))
export const readMeetings = (origin = currentOrigin()) => read<Meeting>(ownMeetings(origin))
export const readRules = () => read<MeetingRule>(meetingRules())

/** Loads the latest state of a meeting, and throws if it is no longer in the user's list. */
export const readMeeting = (meeting: Meeting, origin = currentOrigin()) =>
  stillListed(() => readMeetings(origin), meeting, 'This meeting is no longer in your list.')
export const readRule = (rule: MeetingRule) =>
  stillListed(readRules, rule, 'This meeting rule is no longer in use.')
