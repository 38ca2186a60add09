/*
 * Drives the library pages as a user would, by filling fields and clicking, and then compares what
 * the page shows with the rows left in the backend. Only the table of industries calls a function
 * directly, without a page. A failing request is arranged before the click that sends it, and the
 * same button is then clicked again to show that a save can be resumed. What colleagues do in the
 * meantime is written through `$papi`, behind the back of the open page.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { $papi } from '@/frame/requests/http'
import { industryParameter } from './cards/questions'

// Each row holds the page, whether the viewer is the owner, the chosen industry, the tenant's own
// ones and the expected result. A choice wins over the own industries: with 3 chosen and [3, 5]
// owned, the library asks for [3, 7]. The 7 stands for templates meant for all industries. The
// page "view" leaves it out after a choice, but adds it to the own industries, which gives [3, 5,
// 7].
test.each([
  ['library', true, 0, [3, 5], 'All'],
  ['library', true, 3, [3, 5], [3, 7]],
  ['library', false, 0, [3, 5], [3, 5, 7]],
  ['library', false, 3, [3, 5], [3, 7]],
  ['library', false, 0, [], 'All'],
  ['view', true, 3, [], [3]],
  ['view', false, 3, [3, 5], [3]],
  ['view', false, 0, [3, 5], [3, 5, 7]],
] as const)(
  'chooses the industries to request on the page "%s" (owner: %s, chosen: %s, own: %j)',
  (page, isOwner, chosen, own, asked) => {
    expect(industryParameter(page, { isOwner }, chosen, own)).toEqual(asked)
  },
)

/**
 * The default backend is created anew for each call, so tests do not see each other's rows. `row`
 * searches the backend at the time it is called, so call it again after a save. It returns
 * undefined if no row has the name, despite its type.
 */
const open = async (as: 'owner' | 'author', backend = createBackend()) => {
  const client = await openClient('/checklist_Template_page', { as, backend })
  const row = (table: string, name: string) => client.backend.rows(table).find((row) => row.name === name)!
  return { client, row }
}

test('adds a checklist to the library with its name only, and shows it to tenants', async () => {
  const client = await openClient('/checklist_template/add?type=process', { as: 'owner' })
  const { backend } = client
  await client.fill('Checklist Name', 'Locking up')
  // The failure has to be arranged before the checklist exists, so its id is predicted: the
  // backend numbers rows consecutively, and with 10 rows the next id would be 11. The request that
  // fails is the one that adds the product code after the checklist itself is saved.
  client.fail('PATCH', `api/checklist_template/${backend.rows('checklist_template').length + 1}`)
  await client.click('Add')
  await client.see('The checklist is saved, but is not in the library yet.')
  await client.click('Add')
  await client.see('Do you want to create tasks?')
  await client.click('NO')
  await client.see('Locking up')

  // The short form asks for no industry. With 7, the checklist matches the request of every tenant
  // that has industries, whichever they are.
  const industry_id_mutiple = [7]
  const { id } = backend.row('checklist_template', { name: 'Locking up' })
  const owner = await signIn('Platform owner', 'admin', backend)
  await owner('PATCH', `/api/checklist_template/${id}`, { checklist_template: { industry_id_mutiple } })
  // The tenant must get the same backend, or the new checklist would not be there.
  const tenant = await openClient('/checklist_Template_page', { backend })
  await tenant.see('Locking up')
  // This one still has to be approved.
  expect(tenant.reads('Closing the books')).toBe(false)
})

test('sends a checklist with dependent tasks for approval if the author is not an administrator', async () => {
  const { client, row } = await open('author')
  await client.click('Add checklist')
  await client.click('Save')
  await client.see('Please Fill All Required Field')
  await client.click('OK')
  await client.fill('Checklist Name', 'Breakdown')
  await client.choose('Type', 'Case')
  await client.choose('Industries', 'Healthcare')
  await client.fill('Amount', '1,200')
  await client.fill('Task Name 1', 'Ring up')
  await client.fill('Task Name 2', 'Repair')
  await client.click('Set SLA Repair')
  await client.fill('Response Time', '2')
  await client.choose('Unit', 'Hours')
  await client.choose('Dependent On', 'Ring up')
  await (await client.beside('SLA of Repair')).click('Save')
  // The first task fails after the checklist is already stored, so the second click on "Save" has
  // to continue with the same checklist.
  client.fail('POST', 'api/task_template')
  await client.click('Save')
  await client.see('The checklist is saved, but some of its tasks are not. Not saved: Ring up')
  await client.click('Save')
  await client.see('Checklist created and sent for Approval')

  // Filters instead of taking the first match: the array must have exactly one element, so a
  // second "Breakdown" created by the repeated save would fail the test.
  expect(client.backend.rows('checklist_template').filter(({ name }) => name === 'Breakdown')).toMatchObject([
    { version: 1, approval: false, template: 'case', amount: 1200 },
  ])
  // Two hours are stored as 2 and also in seconds: 2 × 3600 = 7200. The dependency is stored as
  // the id of the other task, which exists only once that task is saved.
  expect(row('task_template', 'Repair')).toMatchObject({
    sla_response: 2,
    sla_response_time: 7200,
    dependent_on: row('task_template', 'Ring up').id,
  })
  expect(client.offers('Approve Guest complaint')).toBe(false)
})

test('saves the times of a ticket as numbers, and an amount that was removed as none', async () => {
  const { client, row } = await open('owner')
  await client.click('Tickets')
  await client.see('Forgotten password')
  await client.click('Add ticket')
  await client.fill('Name', 'Reset a password')
  await client.choose('Service Category', String(client.backend.rows('tbl_tkt_service')[0]!.name))
  await client.choose('Industries', 'Healthcare')
  for (const [label, unit] of [
    ['Response Time', 'Unit of response'],
    ['Resolution Time', 'Unit of resolution'],
  ] as const) {
    await client.fill(label, '3')
    await client.choose(unit, 'Hours')
  }
  // Fills the amount and empties it again, because a field that was never touched would not show
  // that an empty text is saved as null.
  await client.fill('Amount', '5')
  await client.fill('Amount', '')
  await client.click('Save')
  await client.see('Ticket added Successfully!')
  expect(row('checklist_template', 'Reset a password')).toMatchObject({
    sl_response: 3,
    sl_resolution: 3,
    amount: null,
  })
})

test('lets an administrator approve templates, and reject them with a reason', async () => {
  const { client, row } = await open('owner')
  await client.click('Approve Guest complaint')
  await client.click('Approve')
  await client.see('Checklist Approved Successfully!')
  await client.click('OK')
  expect(row('checklist_template', 'Guest complaint').approval).toBe(true)
  await client.click('Reject Closing the books')
  await client.fill('Please enter reason for Rejection', 'Too short')
  await client.click('Reject')
  await client.see('Checklist Rejected Successfully!')
  // A rejection does not delete the row. It becomes inactive and keeps the reason.
  expect(row('checklist_template', 'Closing the books')).toMatchObject({
    active: false,
    rejection: 'Too short',
  })
  await client.click('OK')
  await client.missAfterwards('What accounts sees to')
})

test('lets every platform user add, edit and delete templates, but not inactivate their tasks', async () => {
  const backend = createBackend()
  const owner = await signIn('Platform owner', 'admin', backend)
  const library = backend.row('screen_rights', { screen_code: 'COMMON_SCN_LIBRARY' })
  // Takes the rights to the library away from every group that has an entry for it, before the
  // author signs in. What the author can still do therefore does not depend on these rights.
  for (const { id } of backend.rows('common_rights').filter((row) => row.screen_rights_id === library.id)) {
    const common_rights = { add_screen: false, edit_screen: false, delete_screen: false }
    await owner('PUT', `/api/common_rights/${id}`, { common_rights })
  }
  // Replaces only `handle`. The other members still belong to the first backend, so the withdrawn
  // rights apply here too.
  const strict: Backend = { ...backend, handle: (request) => backend.handle(request, false) }
  const { client, row } = await open('author', strict)
  await client.click('Add checklist')
  await client.fill('Checklist Name', 'Fire drill')
  await client.choose('Type', 'Process')
  await client.choose('Industries', 'Healthcare')
  await client.fill('Task Name 1', 'Ring the bell')
  await client.click('Save')
  await client.see('Checklist created and sent for Approval')
  await client.click('OK')
  await client.click('Edit Fire drill')
  await expect.poll(() => client.valueOf('Task Name 1')).toBe('Ring the bell')
  expect(client.offers('Inactivate Ring the bell')).toBe(false)
  await client.fill('Checklist Name', 'Fire alarm')
  await client.click('Save')
  await client.see('Checklist Updated Successfully!')
  await client.click('OK')
  await client.click('Delete Fire alarm')
  await client.click('Inactivate')
  await until(() => row('checklist_template', 'Fire alarm').active === false, 'the end of the template')
})

test('keeps the decisions and changes that colleagues have made in the meantime', async () => {
  const { client, row } = await open('owner')
  const { id } = row('checklist_template', 'Guest complaint')
  await client.see('Guest complaint')
  // The page has already listed the template as pending, so it still offers to reject it. The
  // refusal must come from a fresh look at the template.
  await $papi.put(`checklist_template/${id}`, { checklist_template: { approval: true } })
  await client.click('Reject Guest complaint')
  await client.fill('Please enter reason for Rejection', 'Too short')
  await client.click('Reject')
  await client.see('This template has been approved in the meantime.')
  expect(row('checklist_template', 'Guest complaint').active).not.toBe(false)
  await client.click('Cancel')

  const tasks = () =>
    client.backend
      .rows('task_template')
      .filter(
        ({ checklist_template_id }) =>
          checklist_template_id === row('checklist_template', 'Weekly care of a lift').id,
      )
  const [first, second] = tasks()
  await client.click('Edit Weekly care of a lift')
  // Wait until the form holds the old name. If the colleague's changes came first, the form would
  // load them and there would be nothing to keep.
  await expect.poll(() => client.valueOf('Task Name 1')).toBe(first!.name)
  await $papi.put(`task_template/${first!.id}`, { task_template: { name: 'Sweep the tracks' } })
  await $papi.put(`task_template/${second!.id}`, { task_template: { active: false } })
  await client.fill('Task Name 4', 'Lock up')
  await client.click('Save')
  await client.see('Checklist Updated Successfully!')
  // `tasks()` reads the rows again, whereas `second` still holds the name from before the save. A
  // task counts as active unless it is explicitly false, so a row without that field passes as
  // true.
  expect(tasks().map(({ name, active }) => [name, active !== false])).toEqual([
    ['Sweep the tracks', true],
    [second!.name, false],
    [expect.any(String), true],
    ['Lock up', true],
  ])
})

test('saves roles added to an existing template under its next version', async () => {
  const { client } = await open('owner')
  await client.goTo('/checklist_Template_page?tab_selections_name=role_assignments')
  await client.click('Edit Senior designation')
  await client.see('Edit Role Assignments')
  await client.click('Add')
  await client.see('Add Role')
  const roles = () => client.backend.rows('admin_role_assignments')
  const before = roles().length
  const areas = [...document.querySelectorAll<HTMLTextAreaElement>('.row-list textarea:not([aria-hidden])')]
  // The added row is the last one. Setting the value from a script does not tell Vue about it,
  // hence the event on the next line.
  areas.at(-1)!.value = 'Signs the plan'
  areas.at(-1)!.dispatchEvent(new Event('input', { bubbles: true }))
  // The role is stored but its answer is lost, so the page counts 3 of 4 rows as saved. The second
  // "Update" must recognise the stored role: the count may grow by one only.
  client.loseResponse('POST', 'api/admin_role_assignments')
  await client.click('Update')
  await client.see('3 of 4 rows are saved')
  await client.click('Update')
  await client.at('/checklist_Template_page?tab_selections_name=role_assignments')
  expect(roles()).toHaveLength(before + 1)
  // The highest version so far was 2, so the added role gets 3. The older rows keep theirs.
  expect(roles().map(({ version }) => version)).toEqual([1, 1, 2, 1, 1, 3])

  await client.click('Add roles')
  await client.choose('Select Designation', 'Senior designation')
  await client.choose('Select Department', 'Senior department')
  await client.choose('Select Function', 'Service function')
  await client.fill('Add Role', 'Signs the bill')
  document.querySelector<HTMLButtonElement>('[type="submit"]')!.click()
  await client.at('/checklist_Template_page?tab_selections_name=role_assignments')
  // Adding through the other form continues the same count, from 3 to 4.
  expect(roles().at(-1)).toMatchObject({ role_name: 'Signs the bill', version: 4 })
})
