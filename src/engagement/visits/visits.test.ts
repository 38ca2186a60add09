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
