/*
 * Seeds two meeting rules, then a past and a coming meeting under the first of them. The past
 * meeting is stored before its minutes, because their codes contain its id, and an update then
 * adds them. One of the minutes calls for action and is also stored as a ticket, under a category
 * and service made for this purpose. The four users must exist beforehand.
 */
import { addDays, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'

/** Adds two types of regular meetings, one meeting with its minutes, and one that is still to come. */
export function seedMeetings(records: Records) {
  // Throws for an unknown name, since the ids are needed for every list of people below.
  const user = (name: string) => records.where('users', { email: `${name}@acme.co` })[0]!.id
  const day = (days: number) => toDay(addDays(records.now, days))
  const [asha, vikram, meera, imran] = ['asha', 'vikram', 'meera', 'imran'].map(user) as [
    number,
    number,
    number,
    number,
  ]

  const rule = records.insert('minutes_tenant', {
    name: 'Safety committee',
    description: 'Accidents, near misses and what follows from them',
    law: 'Factories Act',
    provision: 'Section 41G',
    applicable: 'Private',
    country: 'IN',
    frequency: 'Monthly',
    notice_days: 7,
    corrum: '4',
  })
  records.insert('minutes_tenant', {
    name: 'Board meeting',
    description: 'Results and plans of the year',
    law: 'Companies Act',
    provision: 'Section 173',
    applicable: 'Private',
    country: 'IN',
    frequency: 'Annual',
    notice_days: 21,
  })

  // Shared by both meetings, so they have the same rule, guests and creator. The past one adds
  // `attended_by`, which leaves out Meera.
  const invited = { meeting_id: rule.id, user_ids: [asha, vikram, meera, imran], created_by: asha }
  const held = records.insert('meeting', {
    ...invited,
    date: day(-6),
    time: '10:00',
    venue: 'Meeting room 2',
    mode: 'In person',
    attended_by: [asha, vikram, imran],
    minutes_type: 'Closed',
  })
  // The code joins the meeting id and the number of the minute: for meeting 4, minute 2 becomes
  // ME4-2. The numbers are given by hand and must differ within the meeting.
  const minute = (id: number, minutes_type: string, minutes: string) => ({
    id,
    minutes_type,
    minutes,
    meeting_code: `ME${held.id}-${id}`,
    date: day(-6),
    edit_flag: false,
    person_inchargeList: [] as number[],
    assigned_toList: [] as number[],
  })
  const action = {
    ...minute(1, 'Action', 'Put a rail on the stairs to the machine room'),
    person_inchargeList: [vikram],
    assigned_toList: [imran],
  }
  const discussion = minute(2, 'Discussion', 'Helmets for everybody who enters the shaft')
  // Action and discussion are stored twice, in the full minutes and in a list of their own, so a
  // change of wording has to reach both. The decision stands in the full list only.
  records.update('meeting', held.id, {
    minutes: [action, discussion, minute(3, 'Decision', 'The next drill is held in January')],
    action_points: [action],
    discussion_points: [discussion],
  })
  records.insert('meeting', {
    ...invited,
    date: day(8),
    time: '10:00',
    venue: 'Meeting room 2',
    mode: 'Online',
    mode_links: 'The link comes with the invitation',
    minutes_type: 'Start',
  })

  const category = records.insert('service_category', { name: 'Meeting', department_id: 3 })
  const service = records.insert('service', {
    name: 'Minutes Of Meeting',
    service_category_id: category.id,
    person_incharge: [asha],
    department_ids: [3],
    sl_resolution: '1',
    sl_resolution_timespan: 'days',
    sla_reslove_tme: 86_400,
    sl_response: '1',
    sl_response_timespan: 'days',
    sla_response_tme: 86_400,
    assign_type: false,
    cat_assgn: false,
  })
  // Text, assignee and person in charge repeat the action. The number follows the eleven tickets
  // of `seedHelpdesk` in `helpdesk/helpdesk.ts`. The closing date lies one day after the meeting,
  // in line with the 24 hours of `sla` and the service's limit of 86,400 seconds.
  records.insert('tickets', {
    tkt_id: 'TKT-1012',
    service_category_id: category.id,
    service_id: service.id,
    description: action.minutes,
    raised_by: asha,
    raised_date: day(-6),
    ticket_status: 'Assigned',
    assigned_to: [imran],
    person_incharge: [vikram],
    assigned_by: asha,
    sla: '24:00:00',
    assigned_date: toMoment(addDays(records.now, -6)),
    excepted_close_date: `${day(-5)} 10:00:00`,
  })
}
