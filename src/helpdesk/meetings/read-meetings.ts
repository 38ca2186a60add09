import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { stillListed } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import type { Meeting, MeetingRule } from './meeting'

/** The meetings of the user. */
export const ownMeetings = () => ({
  address: 'get_meeting_lists',
  params: { entity_id: session.text('ENTITY_ID'), user_id: session.text('USER_ID') },
})

/** The meetings that have to be held. */
export const meetingRules = () => ({
  address: 'minutes_startutory_dataset',
  params: { id: 'noId', date: today(), entity_id: session.text('ENTITY_ID') },
})

const read = async <Stored>({ address, params }: { address: string; params: object }) =>
  listOf<Stored>(await $tenant.get(address, { params }))
export const readMeetings = () => read<Meeting>(ownMeetings())
export const readRules = () => read<MeetingRule>(meetingRules())

/** A meeting as it stands now. */
export const readMeeting = (meeting: Meeting) =>
  stillListed(readMeetings, meeting, 'This meeting is not among yours any more.')
export const readRule = (rule: MeetingRule) =>
  stillListed(readRules, rule, 'This meeting does not have to be held any more.')
