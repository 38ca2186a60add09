/*
 * Checks how many open tasks are closed at once or one by one on the page '/myTasks', with the
 * same kind of simulated person and backend as a browser session. The tests choose statuses or
 * tick rows, provoke failures, lost answers or changes from elsewhere, and then compare the
 * message with what is stored. A recurring concern is that the page names precisely which tasks
 * were closed, which are still open and which it cannot be sure about.
 */
import { expect, test } from 'vitest'
import { onWednesday } from '../../../../test/clock'
import { openClient } from '../../../../test/client'
import { settle, until } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'

const [FIRST, SECOND] = ['Walk through the workshop', 'Plan the routes'] as const

test('closes many tasks with one status, and names those that are still open after a failure', async () => {
  const client = await openClient('/myTasks?flag=1', { as: 'manager' })
  await client.choose(`Status of ${FIRST}`, 'abandoned')
  // Applying the filter again drops the chosen status, so saving asks for one and it has to be
  // chosen anew below.
  await client.click('apply')
  await client.click(`SAVE ${FIRST}`)
  await client.see('Please Select Status')
  await client.click('OK')

  await client.choose(`Status of ${FIRST}`, 'abandoned')
  await client.click(`SAVE ${FIRST}`)
  await client.see('No next date will be created, so you will not get this task again.')
  await client.click('No')

  for (const name of [FIRST, SECOND]) await client.click(`Select ${name}`)
  // While rows are ticked, they can only be closed together, so the button of the single row is
  // gone.
  expect(client.offers(`SAVE ${FIRST}`)).toBe(false)
  client.fail('POST', 'tapi/assigned__tasks_update_multiple')
  const closeBoth = async () => {
    await client.click('Bulk update (2)')
    await client.choose('Status', 'completed')
    await client.see('No next date will be created, so you will not get these tasks again.')
    await client.click('UPdate')
  }
  await closeBoth()
  await client.see(`Still open: ${FIRST}, ${SECOND}`)

  // The failed attempt leaves nothing ticked, so both tasks have to be selected again for the
  // retry.
  for (const name of [FIRST, SECOND]) await client.click(`Select ${name}`)
  await closeBoth()
  await client.see('2 tasks closed')
  expect(client.reads('Still open')).toBe(false)
  // The first request is the one that failed. The second is the retry, whose body has to hold both
  // tasks.
  const [, { body }] = client.sent('POST', 'tapi/assigned__tasks_update_multiple') as [
    unknown,
    { body: object },
  ]
  const closed = { status: 'completed', delayed: true, slab_flag: true, without_slab: 0, entity: '1' }
  expect(body).toMatchObject({ assigned__tasks: [closed, closed] })
  await client.click('Go back')
  await client.at('/show_list')
})

test('selects only the tasks that a search finds, and keeps the statuses chosen for the others', async () => {
  onWednesday()
  const client = await openClient('/myTasks', { as: 'manager' })
  await client.choose(`Status of ${SECOND}`, 'abandoned')
  await client.choose(`Status of ${FIRST}`, 'completed')
  await client.click(`SAVE ${FIRST}`)
  await client.click('Yes')
  await client.see(`${FIRST} closed`)
  await client.see(`${SECOND}`)
  // Closing one task must not reset the status that was chosen but not yet saved for another.
  expect(await client.valueOf(`Status of ${SECOND}`)).toBe('abandoned')

  await client.fill('Search', SECOND)
  // Waits until the search has taken effect. Otherwise "Select all rows" would still apply to the
  // whole list.
  await until(() => !client.reads('Answer open calls'), 'the search')
  await client.click('Select all rows')
  await client.fill('Search', '')
  await client.see('Answer open calls')
  const ticked = [...document.querySelectorAll<HTMLInputElement>('tbody input[type=checkbox]')]
  // With the search cleared, the other rows are back and must not be ticked. The selector leaves
  // out the checkbox in the table head.
  expect(ticked.filter(({ checked }) => checked)).toHaveLength(1)
})

test('does not offer the tasks of all days while a date is mistyped', async () => {
  const client = await openClient('/myTasks', { as: 'manager' })
  await client.see(FIRST)
  await client.fill('To', '01-01-2020')
  await client.click('apply')
  await client.see('Nothing is open on these days')
  // A date without a year is not accepted. It must not count as an empty field, which would lift
  // the limit and list everything, so the earlier empty result has to remain.
  await client.fill('To', '31/1')
  await client.click('apply')
  await settle()
  expect(client.reads('Nothing is open on these days')).toBe(true)
})

test('skips tasks that were closed on another device, and closes the others', async () => {
  const client = await openClient('/myTasks', { as: 'manager' })
  for (const name of [FIRST, SECOND]) await client.click(`Select ${name}`)
  const task = client.backend.row('chcklist_tasks', { name: FIRST })
  const [done] = client.backend
    .rows('assigned_tasks')
    .filter(({ checklist_tasks_id, status }) => checklist_tasks_id === task.id && status === 'assigned')
  // Closes the first task after it was ticked, so the page still counts two.
  await $tenant.put(`assigned_tasks/${done!.id}`, { assigned__tasks: { status: 'abandoned' } })
  await client.click('Bulk update (2)')
  await client.choose('Status', 'completed')
  await client.click('UPdate')
  await client.see(`Already closed, or now with someone else: ${FIRST}`)
  await client.see(`${SECOND} closed`)
  expect(client.backend.row('assigned_tasks', { id: done!.id }).status).toBe('abandoned')
})

test.each([
  ['checks whether the tasks are closed', 'loseResponse', '2 tasks closed'],
  [
    'warns that the tasks may be closed if it cannot check',
    'cutOff',
    `May already be closed: ${FIRST}, ${SECOND}`,
  ],
] as const)('%s after a lost response', async (_, breaks, message) => {
  const client = await openClient('/myTasks', { as: 'manager' })
  for (const name of [FIRST, SECOND]) await client.click(`Select ${name}`)
  // The name of the client method comes from the table above. In one case the page can still ask
  // what became of the tasks, in the other it cannot.
  client[breaks]('POST', 'tapi/assigned__tasks_update_multiple')
  await client.click('Bulk update (2)')
  await client.choose('Status', 'completed')
  await client.click('UPdate')
  await client.see(message)
  // Without an answer the tasks may well be closed, so calling them open would be wrong in both
  // cases.
  expect(client.reads('Still open')).toBe(false)
})
