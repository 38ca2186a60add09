import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

test('warns, before an account is inactivated, about the work and approvals that no one else can do', async () => {
  const backend = createBackend()
  const [imran, asha] = ['Imran', 'Asha'].map(
    (name) => backend.rows('users').find((user) => String(user.name).startsWith(name))!.id,
  )
  const [open] = backend.rows('casebased_tasks').filter(({ status }) => status === 'assigned')
  backend.insert('casebased_tasks', { ...open, assignes: [imran] })
  const ticket = { entity_id: 1, raised_by: asha, assigned_to: [imran], assigned_date: '2026-03-04 08:00:00' }
  backend.insert('tickets', { ...ticket, tkt_id: 'HELD', ticket_status: 'Hold', hold_by: imran })
  backend.insert('tickets', {
    ...ticket,
    tkt_id: 'DONE',
    ticket_status: 'Awaiting response',
    raised_by: imran,
  })
  backend.insert('tickets', { ...ticket, tkt_id: 'OTHERS', ticket_status: 'Assigned' })

  for (const level of backend.rows('approval_list'))
    backend.insert('approval_list', { ...level, users_id: [asha] })
  const rule = { transaction_type: 'Lift', setting_type: 'NonMonetaryLevel' }
  for (const [level, users_id, condition_apply, effective_to] of [
    ['Level 3', [imran], 'OR', '2031-12-31'],
    ['Level 4', [imran, asha], 'AND'],
    ['Level 5', [imran, asha], 'OR'],
    ['Ended', [imran], 'OR', '2020-12-31'],
  ])
    backend.insert('approval_list', { ...rule, level, users_id, condition_apply, effective_to })

  const client = await openClient('/employee', { backend })
  await (await client.beside('Imran Sheikh')).click('Inactivate')
  const question = await client.beside('Inactivate E004 - Imran Sheikh ?')
  await question.see(/open tasks? will be abandoned/)
  await question.see(
    /To be finished first, because no one else can do it: .+ of .+, ticket HELD, ticket DONE\./,
  )
  await question.see('change their approvers first: Lift Level 3, Lift Level 4.')
  expect(question.reads('OTHERS')).toBe(false)
  await question.click('cancel')

  client.fail('GET', 'tapi/get_casebased_for_showlist')
  client.fail('GET', 'tapi/users_get_assigned_tasks1')
  client.fail('GET', 'tapi/get_approval_list_asclevel', 403)
  await (await client.beside('Imran Sheikh')).click('Inactivate')
  await client.see(
    'The user account will be switched off. To be finished first, because no one else can do it: ticket HELD',
  )
})
