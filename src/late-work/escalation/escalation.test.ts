/*
 * Drives the pages for scenarios and their escalation set-up through a test client, against a
 * backend whose rows can be read directly. A typical test opens a page, clicks and fills by
 * visible label, waits for the address to change after saving, and then checks the stored rows or
 * the requests sent. Waiting for the address matters: rows read earlier could still be the old
 * ones. Some tests also make requests fail, or change a row while the form is open.
 */
import { expect, test } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { isOn } from '@/kit/values/switches'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Set-ups refer to their scenario by id, so the code is looked up first. Returning every match
 * lets a test notice a second row for the same scenario.
 */
const stored = ({ backend }: Client, code: string) => {
  const scenario = backend.row('scenarios', { code })
  return backend.rows('esclation').filter(({ scenarios_id }) => scenarios_id === scenario.id)
}

/**
 * Returns only once Save is offered, so that the caller's first click meets a form that is ready.
 */
async function openSetUp(scenario: string, backend?: Client['backend']) {
  const client = await openClient('/esclation', { backend })
  await client.see(scenario)
  await client.click(`Set up ${scenario}`)
  await until(() => client.offers('Save'), 'the set-up')
  return client
}

test('gives a new scenario the next code, and uses no code twice', async () => {
  const client = await openClient('/scenarios')
  await until(() => client.offers('Add scenario'), 'all codes')
  await client.click('Add scenario')
  await client.at('/scenarios/add?max=10')
  await client.click('Add')
  await client.see('Scenario Name is required')
  await client.fill('Scenario Name', 'Water leak')
  // The form must reach the list with ES011 even though the answer to this request does not
  // arrive.
  client.loseResponse('POST', 'tapi/scenarios')
  await client.click('Add')
  await client.at('/scenarios')
  await client.see('ES011')

  // The address still carries the old maximum of 10, so the form proposes ES011 again, which is
  // now taken.
  await client.goTo('/scenarios/add?max=10')
  await client.fill('Scenario Name', 'Second')
  await client.click('Add')
  await client.see('Another scenario already has the code ES011')
  const codes = client.backend.rows('scenarios').map(({ code }) => code)
  expect(codes.filter((code) => code === 'ES011')).toHaveLength(1)
})

test('offers missing scenarios by their effect, and numbers all others from ES010', async () => {
  const client = await openClient('/scenarios', { as: 'hotelier' })
  await until(() => client.offers('Add scenario'), 'all codes')
  await client.click('Add scenario')
  // A scenario chosen by its effect gets its own code, here ES009, instead of the next free
  // number. Once stored, it is no longer offered, and "Other" continues from 9 with ES010.
  await client.click('Ticket not closed in time')
  await client.click('Add')
  await client.at('/scenarios')
  await client.see('ES009')
  await client.click('Add scenario')
  expect(client.offers('Ticket not closed in time')).toBe(false)
  await client.click('Other')
  await client.at('/scenarios/add?max=9')
  expect(await client.valueOf('Scenario Name')).toBe('')
  expect(await client.valueOf('Scenario Code')).toBe('ES010')
})

test('lists scenarios and finds the next code even if the service does not list them', async () => {
  const client = await openClient('/scenarios', { backend: createBackend({ withProposals: false }) })
  await client.see('Visit not confirmed')
  await client.click('Add scenario')
  await client.at('/scenarios/add?max=10')
  await client.fill('Scenario Name', 'Water leak')
  await client.click('Add')
  await client.at('/scenarios')
  await client.see('ES011')
})

test('sets up a scenario even if the service does not list them', async () => {
  const client = await openSetUp('Task not completed in time', createBackend({ withProposals: false }))
  // Kept from before the click, so that the test expects the opposite of whatever was stored. Both
  // sides go through `isOn` because a switch can be stored in several forms.
  const before = stored(client, 'ES001')[0]!.mail_config
  await client.click('Send emails')
  await client.click('Save')
  await client.at('/esclation')
  const [changed] = stored(client, 'ES001')
  expect(isOn(changed!.mail_config as string)).toBe(!isOn(before as string))
  // It still applies to all entities.
  expect(changed!.entity_id).toBeNull()
})

test('sets up a scenario even if the service sends the text "[]" for its missing set-up', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = backend.row('scenarios', { code: 'ES010' })
  const client = await openClient(`/esclation/edit/${id}`, { backend })
  await client.click('Send emails')
  await client.click('Save')
  await client.at('/esclation')
  // Matching against an array also checks its length, so this fails if saving adds a second
  // set-up.
  expect(stored(client, 'ES010')).toMatchObject([{ mail_config: true }])
})

test('a first set-up exempts everyone, warns about it, and is saved only once', async () => {
  const client = await openSetUp('Visit not confirmed')
  await client.see('the scenario applies to no one')
  // With the answer lost, a form that simply sent the set-up again would leave two rows, which the
  // check for `others` below would find.
  client.loseResponse('POST', 'tapi/esclation')
  await client.click('Save')
  await client.at('/esclation')

  const [setUp, ...others] = stored(client, 'ES010')
  expect(others).toEqual([])
  // The departments and users listed here are the exempt ones: all 12 people, hence the warning
  // that the scenario applies to no one.
  expect(setUp).toMatchObject({ mail_config: false, department_ids: [1, 2, 3, 4, 5, 6] })
  expect(setUp!.users).toHaveLength(12)
  // Compares the complete list of fields, so sending one that was not set, such as the levels,
  // fails the test. Sorting makes their order irrelevant.
  const { esclation } = client.sent('POST', 'tapi/esclation')[0]!.body as { esclation: object }
  expect(Object.keys(esclation).sort()).toEqual([
    'department_ids',
    'entity',
    'mail_config',
    'scenarios_id',
    'users',
  ])
})

test('choosing departments also chooses their people, and "Select All" keeps those already chosen', async () => {
  const client = await openSetUp('Task assigned')
  // Takes the number of exempt people, while the page shows the remaining ones: `people(5)` waits
  // for "Applies to 7 of 12 people".
  const people = (count: number) => client.see(`Applies to ${12 - count} of 12 people`)
  await client.choose('Department', 'Service')
  await people(5)
  // He is already exempt through the department, so choosing him again takes him out and the count
  // falls from 5 to 4.
  await client.choose('Except these people', 'Vikram Nair')
  await people(4)
  await client.choose('Department', 'Select All')
  await people(4)
  await client.choose('Department', 'Accounts')
  // "Applies to 8 of" is the count with 4 exempt people, so this waits until the page has moved on
  // from it.
  await until(() => !client.reads('Applies to 8 of'), 'the people of the other departments')
  await client.choose('Department', 'Select All')
  await client.choose('Department', 'Select All')
  await people(0)

  // While the people of a department cannot be loaded, Save must not be offered, because the list
  // of exempt people would be incomplete. Trying again brings back the 5 people of Service.
  client.fail('GET', 'tapi/users_gets/department')
  await client.choose('Department', 'Service')
  await client.see('This could not be loaded')
  expect(client.offers('Save')).toBe(false)
  await client.click('Try again')
  await people(5)
  expect(client.offers('Save')).toBe(true)
})

// Each case gives the scenario, the switches to click and the ticket flags expected in the
// requests, as text because they come from the query. The third case shows that switching off the
// escalation alone is enough, the last that this scenario sends no such request.
test.each([
  ['Task not completed in time', ['Send emails', 'Escalate to the heads above'], ['false']],
  ['Ticket not closed in time', ['Send emails', 'Escalate to the heads above'], ['true']],
  ['Ticket not closed in time', ['Escalate to the heads above'], ['true']],
  ['Task assigned', ['Send emails'], []],
])('%s: switching off %j ends escalations with these ticket flags: %j', async (scenario, switches, flags) => {
  const client = await openSetUp(scenario)
  for (const name of switches) await client.click(name)
  await client.click('Save')
  await client.at('/esclation')
  const ends = client.sent('GET', 'tapi/esclationtrigger/Inactivate')
  expect(ends.map(({ query }) => query.get('ticket_flag'))).toEqual(flags)
})

test('keeps the other levels when one is added, requires its time, and saves hidden fields unchanged', async () => {
  const client = await openSetUp('Task not completed in time')
  await client.fill('Level 1 after', '45')
  await client.click('Save')
  await client.at('/esclation')
  // An exact comparison: the second level must survive although only the first was edited, and so
  // must the two fields of each level that the form does not show.
  expect(stored(client, 'ES001')[0]!.esclation_details).toEqual([
    { trigger_mins: '45', mins_hrs: 'Minutes', reporting_authority: '', others: '' },
    { trigger_mins: '2', mins_hrs: 'Hours', reporting_authority: '', others: '' },
  ])
  await client.click('Set up Task not completed in time')
  // The new level starts without a time, so the first Save is refused until one is entered.
  await client.choose('Number of levels', 'Level 3')
  expect(await client.valueOf('Level 1 after')).toBe('45')
  await client.click('Save')
  await client.see('Enter a time')
  await client.fill('Level 3 after', '1')
  await client.choose('Unit of level 3', 'Day')
  await client.click('Save')
  await client.at('/esclation')
  expect(stored(client, 'ES001')[0]!.esclation_details).toMatchObject([
    { trigger_mins: '45', mins_hrs: 'Minutes' },
    { trigger_mins: '2', mins_hrs: 'Hours' },
    { trigger_mins: '1', mins_hrs: 'Day' },
  ])
})

test('keeps the changes of two people, and warns if both have changed the levels', async () => {
  const client = await openSetUp('Task not completed in time')
  const [setUp] = stored(client, 'ES001')
  // Writes straight to the service while the form is open, which plays the part of the second
  // person.
  const change = (esclation: object) => $tenant.put(`esclation/${setUp!.id}`, { esclation })
  await change({ users: [4], esclation_details: [{ trigger_mins: '5', mins_hrs: 'Day' }], esclation_lvl: 1 })
  await client.click('Send emails')
  await client.click('Save')
  await client.at('/esclation')
  // The switch comes from the form, the users and the number of levels from the other person:
  // saving must not put back the values the form had loaded.
  expect(stored(client, 'ES001')).toMatchObject([{ mail_config: false, users: [4], esclation_lvl: 1 }])

  await client.click('Set up Task not completed in time')
  await client.fill('Level 1 after', '6')
  // Now both have changed the levels, which cannot be merged. The first Save only warns; the
  // second one replaces the other person's 7 with 6.
  await change({ esclation_details: [{ trigger_mins: '7', mins_hrs: 'Day' }] })
  await client.click('Save')
  await client.see('Someone else has changed the levels in the meantime.')
  await client.click('Save')
  await client.at('/esclation')
  expect(stored(client, 'ES001')[0]!.esclation_details).toMatchObject([{ trigger_mins: '6' }])
})
