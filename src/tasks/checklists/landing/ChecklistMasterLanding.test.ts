import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'

test('a checklist is written by typing, line by line', async () => {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  await client.see('Lift service round')
  await client.click('Add checklist')
  await client.fill('Checklist', 'Opening a shop')
  await (await client.beside('Add Checklist')).choose('Type', 'Process')
  await client.fill('Task 1', 'Unlock')
  await client.fill('Task 2', 'Lights')
  await until(() => client.sent('POST', 'tapi/chcklist_tasks').length === 2, 'two tasks')
  await client.fill('Task 1', 'Unlock the doors')
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.see('Opening a shop')

  const [created] = client.sent('POST', 'tapi/chcklistmasters')
  expect(created!.body).toEqual({
    chcklist: { name: 'Opening a shop', entity: '1', created_by: expect.any(String) },
  })
  const { id } = client.backend.rows('chcklistmasters').at(-1)!
  const tasks = client.backend.rows('chcklist_tasks').filter(({ checklist_id }) => checklist_id === id)
  expect(tasks.map(({ name, display_order }) => [name, display_order])).toEqual([
    ['Unlock the doors', 1],
    ['Lights', 2],
  ])
})

test('a checklist that is cancelled while its name is being stored does not stay behind', async () => {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  await client.see('Lift service round')
  await client.click('Add checklist')
  const name = document.querySelector<HTMLInputElement>('.checklist-editor input')!
  name.value = 'Second thoughts'
  name.dispatchEvent(new Event('input', { bubbles: true }))
  name.dispatchEvent(new Event('change', { bubbles: true }))
  await client.click('Cancel')
  await client.see('Do you want to discard this new checklist?')
  await client.click('Yes')
  await client.see('Checklist Deleted Successfully')
  expect(client.backend.rows('chcklistmasters').at(-1)).toMatchObject({
    name: 'Second thoughts',
    active: false,
  })
})

test('only the checklist that a link has begun stays when it is cancelled', async () => {
  const client = await openClient('/MainChecklist?flag=added', { as: 'admin' })
  await client.fill('Checklist', 'Begun')
  await client.click('Cancel')
  await client.at('/MainChecklist')
  await client.click('Add checklist')
  await client.fill('Checklist', 'Begun again')
  await client.click('Cancel')
  await client.see('Do you want to discard this new checklist?')
  expect(client.backend.rows('chcklistmasters').find(({ name }) => name === 'Begun')!.active).not.toBe(false)
})
