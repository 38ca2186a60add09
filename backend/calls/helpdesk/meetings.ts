/*
 * Serves the meeting routes: lists, look-ups and the change of a meeting. `takesPart` is the
 * shared rule for who belongs to a meeting; it filters the list of a person's meetings and also
 * decides which of two ways a change is written. The remaining routes are plain lists or look-ups
 * by name.
 */
import type { Calls } from '../../engine/call'
import { present } from '../../engine/present'
import { visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { changeRow, readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { userBelow } from '../tasks/task-reports'

const table = findTable('meeting')
/** Fields that participants can fill in. */
const NOTES = ['attended_by', 'minutes', 'minutes_type', 'action_points', 'discussion_points']

const takesPart = (row: Row, person: number) =>
  same(row.created_by, person) || toIds(row.user_ids).includes(person)

const ofPerson = list('meeting', {
  where: { active: true },
  // Takes the `user_id` of the request as given, so a route that uses this list has to check that
  // id first.
  only: (row, { query }) => takesPart(row, Number(query.one('user_id'))),
  by: 'entity_id',
  answers: `meeting_id name description frequency date time user_ids venue mode mode_links minutes_type minutes
    action_points discussion_points attended_by scheduled_users attended_users`,
})

export const meetingCalls: Calls = {
  'GET minutes_startutory_dataset': (call) => {
    call.query.passOver('date')
    return list('minutes_tenant', {
      where: { active: true },
      by: 'id entity_id',
      answers: 'law name applicable country description frequency provision notice_days corrum',
    })(call)
  },
  // Participants can write the minutes. Any other change needs the right to edit.
  'PUT meeting/:id': (call) => {
    const row = visibleRow(call, table, call.path.id)
    // Reads the fields before the way of writing is chosen, because that choice depends on which
    // fields the request would set.
    const fields = readFields(table, call.body, row)
    // One field outside `NOTES` sends the whole change through `changeRow`, so minutes sent along
    // with a new venue are not saved separately. The direct update skips the check of the right to
    // edit, hence both conditions.
    const isNoted = takesPart(row, call.user.id) && Object.keys(fields).every((name) => NOTES.includes(name))
    const changed = isNoted
      ? call.records.update('meeting', row.id, fields)
      : changeRow(call, table, row.id, call.body)
    return { data: present(call.records, table, changed) }
  },
  // Lists the meetings that a user has scheduled or is invited to.
  'GET get_meeting_lists': (call) => {
    // The result is not used. The call refuses a `user_id` whose work the signed-in user may not
    // see, so it has to come before the list.
    userBelow(call, call.query.one('user_id'))
    return ofPerson(call)
  },
  'GET get_TicketMeeting_Id': ({ query, records }) => {
    const entity = query.one('entity_id')
    // Gives the id of the first active row with this name in the entity. If there is none the id
    // is null, and the answer still has its one entry.
    const find = (table: string, name: string) =>
      records.where(table, { name, active: true }).find((row) => same(row.entity_id, entity))?.id ?? null
    const service_category_id = find('service_category', 'Meeting')
    const service_id = find('service', 'Minutes Of Meeting')
    return { data: [{ service_id, service_category_id }] }
  },
  'GET validateDiscussion': list('meeting_discussion', {
    by: 'entity_id meeting_id code=meeting_code created_by',
    answers: '',
  }),
}
