import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { isLogged, newVisit, visitBody } from './visit'

test('a visit belongs to one person, and its times are whole', () => {
  const writer = { user: '7', entity: '1' }
  const plan = { ...newVisit('2027-01-04', '09:30'), assign_to_team_member: 5 }
  expect(visitBody(plan, writer)).toMatchObject({
    ...{ assign_to_team_member: 5, assign_tome: '', in_time: '09:30:00', created_by: '7' },
  })
  expect(visitBody({ ...plan, assign_tome: '7' }, writer)).toMatchObject({
    ...{ assign_to_team_member: '', assign_tome: '7' },
  })
})

test.each([
  ['Ila Sethi', true],
  ['12', false],
  ['', false],
  [null, false],
])('a visit whose contact person is %j is logged: %s', (contact_person, logged) =>
  expect(isLogged({ contact_person })).toBe(logged),
)

test('another try to record a visit as made stores no second attendance', async () => {
  const client = await openClient('/visits/landing')
  await client.see('Sunrise Towers')
  await client.click('Attendance Sunrise Towers')
  await client.click('Service')
  await client.click('Inspection')
  client.fail('PUT', 'tapi/clientvisits/1')
  await client.click('Submit')
  await client.see('Not saved')
  await client.click('Submit')
  await client.see('Attended')
  expect(client.sent('POST', 'tapi/visittransaction')).toHaveLength(1)
  expect(client.sent('PUT', 'tapi/clientvisits/1').at(-1)?.body).toEqual({
    clientvisits: { status: 'Attended' },
  })
})

test('a purpose chosen for one visit is not recorded for the next', async () => {
  const client = await openClient('/visits/landing')
  await client.click('Attendance Sunrise Towers')
  await client.click('Service')
  await client.click('Inspection')
  await client.click('Back')
  await client.click('Attendance Lake View Hospital')
  await client.click('Submit')
  await client.missAfterwards('Comments')
  expect(client.sent('POST', 'tapi/visittransaction').at(-1)?.body).toMatchObject({
    visittransaction: { company: 'Lake View Hospital', visittype_id: '', pomeeting_id: '' },
  })
})

test('an attendance without a planned visit is stored once, although its answer was lost', async () => {
  const client = await openClient('/visits/landing')
  await client.click('Attendance')
  client.loseAnswer('POST', 'tapi/visittransaction')
  client.fail('GET', 'tapi/visittransaction')
  await client.click('Submit')
  await client.see('Not saved')
  await client.click('Submit')
  await client.missAfterwards('Attendance without a planned visit')
  expect(client.sent('POST', 'tapi/visittransaction')).toHaveLength(1)
})

test('a visit of the day is cancelled among the tasks, and offers nothing more then', async () => {
  const client = await openClient('/show_list')
  await client.click('Items')
  await client.click('Visits (1)')
  await client.click('Lake View Hospital')
  const pane = await client.beside('Vists Details')
  await pane.click('Cancel')
  await client.fill('Reason For Cancel', 'Closed today')
  await client.click('Save')
  await client.see('Visit Cancelled Sucessfully')
  expect(client.sent('PUT', 'tapi/clientvisits/3').at(-1)?.body).toEqual({
    clientvisits: { status: 'Cancelled', reason: 'Closed today' },
  })
  await client.click('Lake View Hospital')
  await client.see('CANCELLED')
  expect(client.reads('ACTIONS')).toBe(false)
})
