import type { Call, Calls } from '../../engine/call'
import { member } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import type { Row } from '../../engine/table'
import { toBoolean } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { change } from '../../mechanisms/change'
import { list } from '../../mechanisms/list'
import { writeMail } from '../../mechanisms/outbox'
import { findTable } from '../../tables'

const closed = { active: false, closed: true }

/** Closes the pending reminders that the address names. */
const closeTriggers = change('esclationtrigger', { where: { active: true }, set: closed })

/** Closes the reminders of a task, but not those of its subtasks. */
const closeTaskTriggers = change('esclationtrigger', {
  where: { active: true },
  only: ({ subtask_id }) => !subtask_id,
  set: closed,
})

const setUps = list('esclation', { where: { active: true }, by: '' })

/** Reminders to managers, and emails about work. */
export const escalationCalls: Calls = {
  'GET get_scenarios/:code': list('scenarios', { where: { active: true }, by: 'entity_id', answers: '' }),
  'GET esclation_get_all_scenarios/:scenarios_id': (call) => {
    const answer = setUps(call) as { data: Row[] }
    // The real service may send the text "[]" for a scenario without a set-up.
    return call.withProposals || answer.data.length ? answer : { data: '[]' }
  },

  'POST esclationtriggerbulk': bulk('esclationtrigger'),
  'PUT esclationtrigger/:id/inactivate': closeTriggers,
  'GET esclationtriggerupdate/:task_id/:user_id/onlytsk': closeTaskTriggers,
  'GET esclationtriggerupdate/:task_id/:subtask_id/:user_id/onlysubtsk': closeTriggers,
  'GET esclationtriggerupdate/:task_id/:case_instance_id/onlytskcase': closeTaskTriggers,
  'GET esclationtriggerupdate/:task_id/:subtask_id/:case_instance_id/onlysubtskcase': closeTriggers,
  'GET esclationtrigger/Inactivate': ({ records, query, user }) => {
    if (!user.may('SCN_ESCLATION', 'edit_screen'))
      throw new Refusal(403, 'You do not have permission to do this.')
    const ofTickets = toBoolean(query.one('ticket_flag'))
    for (const { id, ticket_id } of records.where('esclationtrigger', { active: true })) {
      if (Boolean(ticket_id) === ofTickets) records.update('esclationtrigger', id, closed)
    }
    return { data: [] }
  },

  'GET send_mail_assign_tasks/mail': (call) => {
    const [checklist, user, work, kind] = ['chckid', 'user_id', 'last_id', 'flags'].map((key) =>
      call.query.one(key),
    )
    const table = WORK.get(kind ?? '')
    if (!table) throw new Refusal(422, 'No email is sent for this kind of work.')
    writeMail(call.records, {
      kind: 'work_assigned',
      to: [call.records.need('users', user).email],
      parameters: { checklist: nameOf(call, 'chcklistmasters', checklist), work: nameOf(call, table, work) },
      record: Number(work),
    })
    return { data: [] }
  },
  // Emails the user's manager that work was closed, or the user if there is no manager.
  'GET assigned_tasks_get/mail/send': ({ records, user, query }) => {
    query.passOver('loggedid')
    const head = records.get('users', user.record.reporting_to_id) ?? user
    const reported = ['status', 'checklist_name', 'task_name', 'flags', 'status_delay', 'start_date']
    writeMail(records, {
      kind: 'work_closed',
      to: [head.email],
      parameters: {
        ...Object.fromEntries(reported.map((name) => [name, query.one(name) ?? null])),
        user: user.record.name,
      },
    })
    return { data: [] }
  },
}

/** The table of the work that an email is about, by the `flags` of the request. */
const WORK = new Map([
  ['Task', 'chcklist_tasks'],
  ['SubTask', 'chcklist_subtasks'],
  ['Case', 'casebased_tasks'],
])

function nameOf({ records }: Call, name: string, id: unknown) {
  const row = records.get(name, id)
  const table = findTable(name)
  return row ? member(records, table, row, table.title) : null
}
