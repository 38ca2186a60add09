/*
 * Creates users, switches them on and off and adjusts what depends on an account: sessions, open
 * tasks, services, history and passwords. Handlers that change a known user first go through
 * `visibleRow`, `plainCall` or `changeRow` with the call, and only then write to other rows
 * directly through `records`. Mail goes out through `writeMail`, and only if the request's flag
 * asks for it. Some of the GET calls write as well, so they must not be repeated or cached like
 * plain reads.
 */
import type { Call, Calls } from '../../engine/call'
import { toMoment } from '../../engine/dates'
import { present } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { folded, same, toBoolean, toId, toIds } from '../../engine/values'
import { writeMail } from '../../mechanisms/outbox'
import { plainCall } from '../../mechanisms/plain'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { hashPassword, makePassword } from '../../session/passwords'
import { closeSessions } from '../../session/sessions'
import { findTable } from '../../tables'

const users = findTable('users')

export const userCalls: Calls = {
  'POST users': (call) => {
    const { records, query } = call
    // The plain text is needed twice, hashed for the row and readable for the mail. It has to be
    // kept until then, since the hash cannot be turned back.
    const password = makePassword()
    const { id } = addRow(call, users, call.body)
    // This separate update needs the id that `addRow` has just given out. It also replaces any
    // password that the body may have brought along.
    const row = records.update('users', id, { password: hashPassword(password) })
    if (toBoolean(query.one('mail_flag'))) {
      writeMail(records, { kind: 'new_user', to: [row.email], parameters: { password }, record: id })
    }
    return shown(call, row)
  },
  'PUT users/:id/activate': (call) => {
    const answer = plainCall(call, users, call.path.id, 'activate')
    // Comes after the activation, so that no mail is written if `plainCall` throws.
    notify(call, 'user_activated', call.query.one('mail_flag'))
    return answer
  },
  'PUT users/:id/:mail_flag/:task_flag/inactivate': (call) => {
    const { records, path } = call
    // From here on the id of the stored row is used, not the text from the path, because sessions
    // and tasks are looked up by it.
    const { id } = visibleRow(call, users, path.id)
    const answer = plainCall(call, users, path.id, 'inactivate')
    // The sessions are closed only once the account has been switched off. If that fails, the user
    // stays signed in, and neither mail nor tasks are touched.
    closeSessions(records, id)
    notify(call, 'user_inactivated', path.mail_flag)
    if (toBoolean(path.task_flag)) {
      // Built once before the loop, so all tasks closed by this call carry the same moment.
      const closed = { status: 'abandoned', completion_date: toMoment(records.now) }
      for (const task of openTasks(records, id)) records.update('assigned_tasks', task.id, closed)
    }
    return answer
  },
  'PUT users_update_secondarybranch/:email': (call) => {
    // Only these two fields are taken from the body; anything else in it has no effect.
    const { secondary_branch, secondary_route } = readFields(users, call.body)
    // The same email may belong to accounts in several entities, and each of them gets the new
    // branches and routes. Case does not matter in the comparison.
    const named = call.records.all('users').filter(({ email }) => folded(email) === folded(call.path.email))
    const rows = named.map(({ id }) => changeRow(call, users, id, { secondary_branch, secondary_route }))
    return { data: rows.map((row) => present(call.records, users, row)) }
  },
  'GET get_logged_user_branch_dtls/:user_id': ({ path, user }) => {
    // `same` is used because the id in the path is text while the user's own id is not.
    if (!same(user.id, path.user_id)) throw new Refusal(403, 'You can only see your own branches and routes.')
    const { secondary_branch, secondary_route } = user.record
    return { data: { secondary_branch: toIds(secondary_branch), secondary_route: toIds(secondary_route) } }
  },
  'GET users_get_assigned_tasks1': ({ records, query }) => ({
    data: openTasks(records, toId(query.one('users_id')) ?? 0).length,
  }),
  'GET users_histories_by_insert_users_id': (call) => {
    // The history row gets an id of its own and points to the user through `users_id`. The
    // password is left out, so it reaches neither the history nor the answer.
    const { id, password: _, ...fields } = visibleRow(call, users, call.query.one('users_id'))
    return {
      data: call.records.insert('users_histories', { ...fields, users_id: id, logged_user_id: call.user.id }),
    }
  },

  'GET password_check_entity_with_email': ({ records, query }) => ({
    data: accountsElsewhere(records, query.one('mail'), query.one('entity_id')).map(
      ({ id, email, entity_id }) => ({ id, email, entity_id }),
    ),
  }),
  'GET password_update_entity_with_email': (call) => {
    const { records, query } = call
    const user = visibleRow(call, users, query.one('user_id'))
    // The right is checked before other accounts are searched and before anything is written.
    checkRight(call, users, 'add_screen')
    const [known] = accountsElsewhere(records, user.email, query.one('entity_id'))
    // Copies the stored password as it is from the first matching account. If there is none,
    // nothing changes, and the answer is the same empty list.
    if (known) records.update('users', user.id, { password: known.password })
    return { data: [] }
  },
  'GET update_userTo/service': (call) => {
    const { records, query } = call
    const user = visibleRow(call, users, query.one('user_id'))
    checkRight(call, users, 'add_screen')
    for (const service of records.where('service', { active: true, department_ids: query.one('dept_id') })) {
      const people = toIds(service.person_incharge)
      // Only services with `user_flag` take on the user, and nobody is entered twice, so a second
      // call changes nothing. With 4 and 7 in charge, user 9 makes it 4, 7 and 9.
      if (service.user_flag && !people.includes(user.id)) {
        records.update('service', service.id, { person_incharge: [...people, user.id] })
      }
    }
    return { data: [] }
  },
}

const shown = ({ records }: Call, row: Row) => ({ data: present(records, users, row) })

/** Returns the users with this email in other entities who already have a password. */
const accountsElsewhere = (records: Records, email: unknown, entity: unknown) =>
  records
    .all('users')
    .filter((user) => folded(user.email) === folded(email) && !same(user.entity_id, entity) && user.password)

/**
 * Shared by the task count and by the inactivation, so the number shown beforehand is the number
 * of tasks that will be abandoned.
 */
const openTasks = (records: Records, user: number) =>
  records.where('assigned_tasks', { users_id: user, status: 'assigned' })

/**
 * Expects the user's id as `:id` in the path, so it only suits calls with such a path. The address
 * is read from the stored user, not from the request.
 */
function notify({ records, path }: Call, kind: string, flag: unknown) {
  if (!toBoolean(flag)) return
  const { id, email } = records.need('users', path.id)
  writeMail(records, { kind, to: [email], record: id })
}
