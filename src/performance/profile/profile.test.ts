/*
 * Tests the profile and team pages through a client that clicks, types and reads the screen, and
 * calls `messageLabel` and `plansOf` directly where only their results matter. The page tests
 * cover whose profile is open, how narrow screens reach it, the chat, and the rating dialog. The
 * chat tests replace or disturb responses of the backend, because a message must survive a failure
 * and still appear only once when the stored messages are loaded again.
 */
import { expect, it, test } from 'vitest'
import { session } from '@/frame/session/session'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'
import { asList } from '@/kit/lists/listed-rows'
import type { Plan } from '../plans/idp'
import EvaluationDialog from './EvaluationDialog.vue'
import { messageLabel } from './message-label'
import { plansOf } from './plans-of'
// Load the panels in advance, because loading them on demand is slow on a busy machine.
import '../scorecard/EmployeeScored.vue'
import './TabSector.vue'

it('opens the profile of a reportee, and leads back to the list', async () => {
  const client = await openClient('/profile', { as: 'manager' })
  await client.see('Vikram Nair')
  // The manager's own profile offers no way back. The button is used further down, once a
  // reportee's profile is open.
  expect(client.offers('Go back')).toBe(false)
  await client.click('Team Members (7)')
  await client.click('Imran Sheikh')
  await client.at('/profile?logged_emp_id_reportees=4')
  await client.see('Visits done')
  await client.click('View Profile')
  await client.see('Repairs lifts on call')
  await client.click('Go back')
  await client.at('/show_list')
})

it('leads phones from the team page to the profile page, which has room for the lists', async () => {
  const client = await openClient('/team_list', { as: 'manager', width: 400 })
  await client.click('View Profile')
  expect(client.offers('Chat')).toBe(true)
  await client.click('Open the profile')
  await client.at('/profile')
  await client.see('Competencies')
})

it('says on phones whose profile is open, unless it is their own', async () => {
  const client = await openClient('/profile?logged_emp_id_reportees=4', { as: 'manager', width: 400 })
  await client.see('Imran Sheikh imran@acme.co')
  // Only the query changes here, not the path. The key from `profileOf` goes from "/profile 4" to
  // "/profile ", which makes this a separate page instead of Imran's with new contents.
  await client.goTo('/profile')
  // Waiting for the contents first matters, because a missing address proves nothing while the
  // page is still empty.
  await client.see('Visits done')
  expect(client.reads('vikram@acme.co')).toBe(false)
})

it('keeps a message that could not be sent, and shows both sides of a conversation', async () => {
  const backend = createBackend()
  // A date this far back falls outside the past week, so the label is the plain date 02/01/2020.
  const shared = { entity_id: 1, raised_date: '2020-01-02 09:00:00' }
  backend.insert('employee_discussion', {
    ...shared,
    description: 'Are you there?',
    raised_to: 2,
    raised_by: 4,
  })
  const client = await openClient('/team_list', { as: 'manager', backend: withOtherForms(backend) })
  await client.click('View Profile')
  await client.click('Chat')
  await client.click('People')
  await client.click('Imran Sheikh')
  await client.see('Are you there?')
  await client.see('02/01/2020')
  client.fail('POST', 'tapi/employee_discussion')
  await client.fill('Message', 'On my way')
  await client.click('Send')
  await client.see('was not sent')
  expect(await client.valueOf('Message')).toBe('On my way')
  // The text is not typed again, so this send depends on the failed one having left it in the
  // field.
  await client.click('Send')
  await client.see(/On my way \d\d:\d\d [ap]m/)
  // The ids are the reverse of those in the inserted message: 2 now writes to 4, and both
  // directions belong to one conversation.
  expect(backend.rows('employee_discussion').at(-1)).toMatchObject({ raised_to: 4, raised_by: 2 })

  // Unlike after the failure above, "Send" is clicked only once: the message has to appear
  // although its response is lost.
  client.loseResponse('POST', 'tapi/employee_discussion')
  await client.fill('Message', 'Almost there')
  await client.click('Send')
  await client.see(/Almost there \d\d:\d\d [ap]m/)
})

// Seen from Wednesday, 4 March 2026, the cases are the same day, the day before, four days before
// and five weeks before, one for each kind of label for past messages.
test.each([
  ['2026-03-04 14:30:00', '02:30 pm'],
  ['2026-03-03 09:05:00', 'Yesterday at 09:05 am'],
  ['2026-02-28 09:05:00', 'Last Saturday at 09:05 am'],
  ['2026-01-28 09:05:00', '28/01/2026'],
])('shows the time of a message, %s, as "%s"', (sent, label) => {
  // A fixed current time keeps the labels independent of the day of the run. It has no time zone,
  // so it is read as local time.
  expect(messageLabel(sent, new Date('2026-03-04T18:00'))).toBe(label)
})

test('finds the plans that someone is assigned to or has written', () => {
  // The cast allows plans with just the fields that `plansOf` looks at.
  const plan = (id: number, fields: Partial<Plan>) => ({ id, ...fields }) as Plan
  const plans = [
    plan(1, { assignees: [7] }),
    plan(2, { assignees: [4] }),
    plan(3, { assignees: [7], department_list: [1] }),
    plan(4, { assignees: [4], department_list: [1] }),
    plan(5, { employee_id: '4' }),
    plan(6, { assignees: null }),
  ]
  // For user 7 and employee 4, plan 1 fits the user, plan 4 the employee because it names a
  // department, and plan 5 its owner. Plans 2 and 3 hold the right numbers for the wrong kind of
  // person. Without a user account, plan 1 drops out.
  const found = (user: number | null) => plansOf(plans, user, '4').map(({ id }) => id)
  expect([found(7), found(null)]).toEqual([
    [1, 4, 5],
    [4, 5],
  ])
})

it('loads new messages when the user returns, and shows each message once', async () => {
  const backend = createBackend()
  /** Lists messages without the seconds of their time. */
  const handle: typeof backend.handle = async (request) => {
    const answer = await backend.handle(request)
    if (!request.url.includes('raisedBy_raisedTo')) return answer
    // Turns "09:00:00" at the end of a text value into "09:00". The client knows its own message
    // with seconds, so it must recognise the listed one despite the difference.
    return { ...answer, body: String(answer.body).replace(/( \d\d:\d\d):\d\d"/g, '$1"') }
  }
  const client = await openClient('/team_list', { as: 'manager', backend: { ...backend, handle } })
  await client.click('View Profile')
  await client.click('Chat')
  await client.click('People')
  await client.click('Imran Sheikh')
  await client.fill('Message', 'On my way')
  await client.click('Send')
  await client.see('On my way')
  const reply = { description: 'Thank you', raised_date: '2099-01-02 09:00:00', raised_to: 2, raised_by: 4 }
  // Written straight to the backend, so the open chat learns of the reply only by loading the
  // messages again.
  backend.insert('employee_discussion', { ...reply, entity_id: 1 })
  // Stands for the user returning to the browser tab.
  document.dispatchEvent(new Event('visibilitychange'))
  await client.see('Thank you')
  // Splitting at a text that occurs once gives two parts; a repeated message would give three.
  expect(client.text().split('On my way')).toHaveLength(2)
})

it('asks who is evaluated before it saves the rating of a skill', async () => {
  const client = await openClient('/home', { as: 'manager' })
  const employees = asList([{ id: 4, name: 'Imran', last_name: 'Sheikh', reporting_to: 2 }])
  const properties = { modelValue: 1, employee: 2, kind: 'Skills', employees }
  await client.show('/evaluation', EvaluationDialog, properties)
  await client.click('Save')
  await client.see('Choose who is evaluated')
  await client.choose('Select Employee', 'Imran Sheikh')
  await client.click('Save')
  // The count covers both clicks on "Save", so it also proves that the first one sent nothing. It
  // is polled because the request may leave after the click has returned.
  await expect.poll(() => client.sent('POST', 'tapi/evaluation')).toHaveLength(1)
})

it('offers no chat to users without an employee record', async () => {
  const client = await openClient('/home')
  // The id '0' stands for a user without an employee record, and is stored before the team page
  // opens.
  session.store({ LOGGED_EMP_ID: '0' })
  await client.goTo('/team_list')
  await client.see('My team')
  await client.click('View Profile')
  expect(client.offers('Chat')).toBe(false)
})
