/*
 * Lists statutory minutes, the user's meetings and their discussions, and looks up the service and
 * category that belong to minutes of a meeting. The lists come from the shared list builder; the
 * lookup searches by fixed names within an entity.
 */
import type { Calls } from '../engine/call'
import { same, toIds } from '../engine/values'
import { list } from '../mechanisms/list'

export const meetingCalls: Calls = {
  'GET minutes_startutory_dataset': (call) => {
    // Comes before list runs on the same call, because date is not among the fields that this list
    // filters by.
    call.query.passOver('date')
    return list('minutes_tenant', {
      where: { active: true },
      by: 'id entity_id',
      answers: 'law name applicable country description frequency provision notice_days corrum',
    })(call)
  },
  // Those that the user has scheduled or is invited to.
  'GET get_meeting_lists': list('meeting', {
    where: { active: true },
    // One test is for a single id, the other for a list of ids; either is enough.
    only: (row, { user }) => same(row.created_by, user.id) || toIds(row.user_ids).includes(user.id),
    by: 'entity_id',
    answers: `meeting_id name description frequency date time user_ids venue mode mode_links minutes_type minutes
      action_points discussion_points attended_by scheduled_users attended_users`,
  }),
  'GET get_TicketMeeting_Id': ({ query, records }) => {
    const entity = query.one('entity_id')
    // Finds an active row by name within the entity. The names are fixed texts, so if such a row
    // is renamed or inactive, the answer holds null instead of an id.
    const find = (table: string, name: string) =>
      records.where(table, { name, active: true }).find((row) => same(row.entity_id, entity))?.id ?? null
    const service_category_id = find('service_category', 'Meeting')
    const service_id = find('service', 'Minutes Of Meeting')
    return { data: [{ service_id, service_category_id }] }
  },
  'GET validateDiscussion': list('meeting_discussion', {
    by: 'entity_id meeting_id code=meeting_code created_by',
  }),
}
