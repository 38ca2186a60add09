import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
const now = new Date()
const thisMonth = MONTHS[now.getMonth()]!
const otherMonth = MONTHS[(now.getMonth() + 5) % 12]!
const ends = now.getFullYear() + (now.getMonth() > 2 ? 1 : 0)
const year = `${ends - 1}-${String(ends).slice(-2)}`

/** The plan with one goal, whose figures of these months are stored. */
async function open(table: 'business_targets' | 'business_actuals', months: string[]) {
  const backend = createBackend()
  const goal = backend.insert('buisness_plan', {
    ...{
      goal: 'Answer letters',
      uom_id: 1,
      kpi_type_id: [1],
      department_id: 1,
      period: 'Monthly',
      entity_id: 1,
    },
  })
  for (const month of months)
    backend.insert(table, {
      ...{
        goal_id: goal.id,
        dept_id: 1,
        year,
        month,
        monthly: true,
        value: '10',
        actual_value: month,
        entity_id: 1,
      },
    })
  const stored = (name: string) =>
    Object.fromEntries(
      backend
        .rows(name)
        .filter(({ goal_id }) => goal_id === goal.id)
        .map(({ month, value, actual_value }) => [month, actual_value ?? value]),
    )
  const client = await openClient('/business_plan', { as: 'manager', backend })
  await client.choose('Goal', 'Answer letters')
  await client.click('Apply')
  return { client, stored, goal }
}

test('a goal whose answer was lost is there once, as corrected, and the next one starts from it', async () => {
  const client = await openClient('/business_plan?flag=add', { as: 'manager' })
  const form = await client.beside('Goal Statemnet')
  await form.fill('Goal Statemnet', 'Open a stall')
  await form.click('Save')
  await form.see('Kpi is required')
  await form.choose('Uom', 'Number')
  await form.choose('Select Department', 'Sales')
  await form.choose('Period', 'Annual')
  expect(client.sent('POST', 'tapi/buisness_plan')).toHaveLength(0)
  await form.choose('Kpi', 'Orders won', 'Visits done')
  const goals = () => client.backend.rows('buisness_plan')
  const before = goals()
  client.cutOff('POST', 'tapi/buisness_plan')
  await form.click('Save')
  await client.see('cannot be reached')
  client.reconnect()
  await form.fill('Goal Statemnet', 'Open a shop')
  await form.click('Save')
  await client.at('/business_plan')
  expect(goals()).toEqual([
    ...before,
    expect.objectContaining({ goal: 'Open a shop', period: 'Annual', entity_id: 1 }),
  ])
  await client.click('Add goal')
  expect(await client.valueOf('Goal Statemnet')).toBe('Open a shop')
})

test('a corrected month leaves the others as they are, also after another choice of months', async () => {
  const { client, stored } = await open('business_actuals', [otherMonth, thisMonth])
  await client.click('Targets and actuals Answer letters')
  await client.click('Edit')
  await client.see('Edit actuals')
  await client.choose('Select Month', otherMonth)
  expect(await client.valueOf(`${thisMonth}, Actual`)).toBe(thisMonth)
  await client.fill(`${thisMonth}, Actual`, '12')
  await client.click('Save')
  await client.see('Updated Sucessfully')
  expect(stored('business_actuals')).toEqual({ [otherMonth]: otherMonth, [thisMonth]: '12' })
})
