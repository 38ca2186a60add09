import type { Calls } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { usersBelow } from '../../engine/people'
import { presenter } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds, words } from '../../engine/values'
import { list } from '../../mechanisms/list'
import { findTable } from '../../tables'

const users = findTable('users')

/** Returns the user who makes a visit: the one it is assigned to, or else the one who planned it. */
export const visitorOf = ({ assign_tome, assign_to_team_member, created_by }: Row) =>
  assign_tome || assign_to_team_member || created_by

const filtered = list('clientvisits', {
  where: { active: true },
  by: 'status entity_id',
  date: 'sat_date',
  answers: 'company email mobile_no sat_date in_time status created_by_name',
  only: (row, { query }) => {
    const asked = toIds(chosen('user_id', query.list('user_id')))
    return !asked.length || asked.includes(Number(visitorOf(row)))
  },
})

/** Visits to customers, and the team members who can be sent there. */
export const visitCalls: Calls = {
  'GET getTeamUser': (call) => {
    const id = call.query.one('id')
    const entity_id = call.query.one('entity_id')
    const team = usersBelow(call)
    const rows = visibleRows(call, users).filter(
      (row) =>
        row.active !== false &&
        team.has(row.id) &&
        !same(row.id, id) &&
        (!entity_id ||
          row.entity_id === null ||
          same(row.entity_id, entity_id) ||
          same(row.entity, entity_id)),
    )
    return { data: rows.map(presenter(call.records, users, words('name'))) }
  },
  'GET getclientvisits/filter': (call) => {
    // To get only the number of visits, the client sends "no_data" as the page and the size.
    call.query.passOver('page', 'size')
    return filtered(call)
  },
}
