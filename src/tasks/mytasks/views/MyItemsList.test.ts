import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'

test('lets the user work on a task beside the list, but only view the tasks of others', async () => {
  const client = await openClient('/my_items_list', { as: 'manager' })
  await client.click('PLAN THE ROUTES')
  await client.click('reassign')
  await client.choose('Department', 'Service')
  await client.choose('Assign to', 'Farah Khan')
  await client.click('abandoned')
  await client.click('reassign')
  expect(await client.valueOf('Assign to')).toBe('Farah Khan')
  await client.click('submit')
  await client.see('Select Task from left Section')
  const rows = client.backend.rows('reassigned_tasks')
  expect(rows.at(-1)).toMatchObject({ checklist_subtasks_id: 0 })

  await client.click('Show the filters')
  await client.choose('Users', 'Imran Sheikh')
  await client.click('Apply')
  await client.click('ANSWER OPEN CALLS')
  await client.see('Task Details')
  await until(() => !client.reads('Actions'), 'no actions')
})

test.each([
  ['beside the list', 1024, 'Ticket'],
  ['on a phone', 390, 'Back'],
])('keeps what was typed into a ticket %s while another one is open', async (_, width, back) => {
  const client = await openClient('/my_items_list', { as: 'manager', width })
  const open = async (ticket: string) => {
    await client.see(ticket)
    const cards = [...document.querySelectorAll<HTMLElement>('.card-button')]
    cards.find(({ textContent }) => textContent.includes(ticket))!.click()
  }
  await client.click('Ticket')
  await open('TKT-1002')
  await client.click('Hold')
  await client.fill('Comments', 'Waits for a part')
  await client.click(back)
  await open('TKT-1010')
  await until(() => !client.reads('Comments'), 'the other ticket')
  await client.click(back)
  await open('TKT-1002')
  expect(await client.valueOf('Comments')).toBe('Waits for a part')
})
