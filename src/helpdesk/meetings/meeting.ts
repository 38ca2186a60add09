import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** A required meeting, and how often it must be held. */
export interface MeetingRule {
  id: Id
  name: string
  law: string | null
  provision: string | null
  applicable: string | null
  country: string | null
  description: string | null
  frequency: string | null
  notice_days: number | string | null
  corrum: number | string | null
}

export const minuteTypes = ['Action', 'Discussion', 'Decision', 'Resolution'] as const

export interface Minute {
  id: number
  /** Such as "ME12-1" for the first item of meeting 12. */
  meeting_code: string
  minutes: string
  minutes_type: (typeof minuteTypes)[number] | null
  /** Whether an action can still be changed. False once its ticket has been raised. */
  edit_flag?: boolean
  date: string | null
  person_inchargeList: Id[]
  assigned_toList: Id[]
}

export interface Meeting {
  id: Id
  /** The rule for which the meeting was scheduled. */
  meeting_id: Id
  name: string | null
  description: string | null
  frequency: string | null
  date: string | null
  time: string | null
  user_ids: Id[] | null
  venue: string | null
  mode: string | null
  mode_links: string | null
  minutes_type: 'Start' | 'Closed' | null
  minutes: Minute[] | null
  discussion_points: Minute[] | null
  attended_by: Id[] | null
}

/** Returns a new item for the minutes, with the next free number. */
export function newMinute(meeting: Id, minutes: readonly Minute[]): Minute {
  const id = Math.max(0, ...minutes.map((minute) => minute.id)) + 1
  return {
    id,
    meeting_code: `ME${meeting}-${id}`,
    minutes: '',
    minutes_type: null,
    edit_flag: true,
    date: today(),
    person_inchargeList: [],
    assigned_toList: [],
  }
}
