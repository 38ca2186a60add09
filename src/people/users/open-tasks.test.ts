/*
 * Checks what is said about an employee's work before their user account is switched off. The
 * first test fills the backend with work that only Imran can do, next to similar work that Asha
 * can take over, and reads the question in the employee list. The second calls endedAccount
 * directly and compares the whole message. Both then let requests fail, to see that the remaining
 * findings are still reported.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { today } from '@/kit/values/dates'
import { endedAccount } from './open-tasks'

test('warns, before an account is inactivated, about the work and approvals that no one else can do', async () => {
  const backend = createBackend()
  const [imran, asha] = ['Imran', 'Asha'].map(
    (name) => backend.rows('users').find((user) => String(user.name).startsWith(name))!.id,
  )
  const [open] = backend.rows('casebased_tasks').filter(({ status }) => status === 'assigned')
  backend.insert('casebased_tasks', { ...open, assignes: [imran] })
  // Imran is the only assignee unless a ticket overrides it. HELD is on hold by him and DONE
  // awaits a response with him as the raiser, so both are to be finished first. OWN merely lacks
  // another assignee, and SHARED has Asha as well, so it is not mentioned.
  const ticket = { entity_id: 1, raised_by: asha, assigned_to: [imran], assigned_date: '2026-03-04 08:00:00' }
  backend.insert('tickets', { ...ticket, tkt_id: 'HELD', ticket_status: 'Hold', hold_by: imran })
  backend.insert('tickets', {
    ...ticket,
    tkt_id: 'DONE',
    ticket_status: 'Awaiting response',
    raised_by: imran,
  })
  backend.insert('tickets', { ...ticket, tkt_id: 'OWN', ticket_status: 'In progress' })
  backend.insert('tickets', {
    ...ticket,
    tkt_id: 'SHARED',
    ticket_status: 'In progress',
    assigned_to: [imran, asha],
  })

  // Asha takes over the existing levels, so that only the levels added below can depend on Imran.
  for (const level of backend.rows('approval_list'))
    backend.insert('approval_list', { ...level, users_id: [asha] })
  const rule = { transaction_type: 'Lift', setting_type: 'NonMonetaryLevel' }
  // Level 3 has no other approver, and Level 4 needs both because of "AND". At Level 5 Asha's
  // approval is enough, and the last rule ended in 2020, so neither is named in the question.
  for (const [level, users_id, condition_apply, effective_to] of [
    ['Level 3', [imran], 'OR', '2031-12-31'],
    ['Level 4', [imran, asha], 'AND'],
    ['Level 5', [imran, asha], 'OR'],
    ['Ended', [imran], 'OR', '2020-12-31'],
  ])
    backend.insert('approval_list', { ...rule, level, users_id, condition_apply, effective_to })

  // An inactive user does not count as someone in charge. Doors is therefore reported like Lamps,
  // while Keys still has Asha.
  const former = backend.insert('users', { name: 'Former', entity_id: 1, active: false }).id
  for (const [name, person_incharge] of [
    ['Lamps', [imran]],
    ['Doors', [imran, former]],
    ['Keys', [imran, asha]],
  ] as const)
    backend.insert('service', { name, person_incharge, entity_id: 1 })

  const client = await openClient('/employee', { backend })
  await (await client.beside('Imran Sheikh')).click('Inactivate')
  const question = await client.beside('Inactivate E004 - Imran Sheikh ?')
  await question.see(
    /open tasks? will be abandoned. This also stops their recurring tasks: .+ \(.+\)\. Assign this work to others/,
  )
  await question.see(
    /To be finished first, because no one else can do it: .+ of .+, ticket HELD, ticket DONE\./,
  )
  await question.see('change their approvers first: Lift Level 3, Lift Level 4.')
  await question.see(/No one else is assigned to these tickets: .*OWN\./)
  expect(question.reads('SHARED')).toBe(false)
  await question.see('No one else is in charge of these services, so choose someone first: Lamps, Doors.')
  await question.click('cancel')

  // The recurring tasks must still be listed when these three requests fail, together with a note
  // that the check is incomplete.
  client.fail('GET', 'tapi/get_casebased_for_showlist')
  client.fail('GET', 'tapi/users_get_assigned_tasks1')
  client.fail('GET', 'tapi/get_approval_list_asclevel', 403)
  await (await client.beside('Imran Sheikh')).click('Inactivate')
  await client.see(
    'The user account will be switched off. This also stops their recurring tasks: Test the brakes,',
  )
  await client.see('Not everything could be checked.')
})

test('counts the lift tickets and appraisals that others must take over from an employee', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/welcome', { backend })
  const { id, email, refno } = backend.row('employee', { name: 'Tara' })
  const user = backend.insert('users', { name: 'Tara', email, entity_id: 1, emp_ref_no: refno })
  // Only the ticket that is still open counts, which gives 1.
  for (const status of ['Assigned', 'Closed']) {
    const ticket = backend.insert('ticket_detail', { status, entity_id: 1 })
    backend.insert('fms_ticket_detail_allocation', { ticket_id: ticket.id, assigned_to: user.id })
  }
  // The first person names Tara in two roles but counts once, and the third has left, so 2 of the
  // 3 remain.
  for (const rated of [
    { appraiser1: id, reviewer: id },
    { appraiser2: id },
    { appraiser1: id, active: false },
  ])
    backend.insert('employee', { name: 'Uma', entity_id: 1, ...rated })

  const { id: asha } = backend.row('users', { name: 'Asha Rao' })
  // Only the visit that is scheduled for today counts: the second has taken place, and the third
  // lies in the past.
  for (const visit of [
    { sat_date: today(), status: 'Scheduled' },
    { sat_date: today(), status: 'Attended' },
    { sat_date: '2020-01-01', status: 'Scheduled' },
  ])
    backend.insert('clientvisits', { ...visit, assign_tome: user.id, created_by: asha, entity_id: 1 })

  const ended = () => endedAccount({ id, email: String(email) }, () => {})
  const off = 'The user account will be switched off. Planned visits to hand over under "Visits": 1.'
  const appraisals = 'Employees who need another appraiser or reviewer: 2.'
  expect(await ended()).toBe(`${off} Open lift tickets to hand over: 1. ${appraisals}`)
  // A count that cannot be loaded drops its own sentence and leaves the others as they are.
  client.fail('GET', `tapi/employee_ticket_status/${id}`, 403)
  expect(await ended()).toBe(`${off} ${appraisals}`)
  // The failure set up before applied to one request, so the lift tickets are back in the next
  // message. This time the sentence about appraisers is missing.
  client.fail('GET', `tapi/get_reporting_id/${id}`)
  const launched = { app_type: 'HalfYearly', appr_period: 'H1', app_cyc_flg: 'Current year', app_openflag: 1 }
  // The self-rating of this appraisal has started and Tara has rated nothing, so it is reported as
  // unfinished.
  backend.insert('appraisal', { ...launched, self_start_dt: '2020-01-01', entity_id: 1 })
  expect(await ended()).toMatch(/Open lift tickets to hand over: 1\. Not fully rated yet: H1 \d{4}-\d\d\.$/)
})
