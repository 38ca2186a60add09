import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'

test('tasks fall on their days, and everybody gets the work once', async () => {
  const client = await openClient('/case_instances_by_day')
  const { backend } = client
  const before = backend.rows('assigned_tasks').length
  const running = backend.rows('case_instance')
  await client.click('Create Instance Handover of a new lift')
  await client.fill('Start Date', '30-12-2026')
  await client.fill('Start Time', '09:00')
  await client.fill('Day No', '3')
  client.fail('POST', 'tapi/assigned_tasks')
  await client.click('Save')
  await client.see('Save again to go on')
  await client.click('Save')
  await client.see('Case saved')

  const work = backend.rows('assigned_tasks').slice(before)
  const task = (name: string) => backend.row('chcklist_tasks', { name }).id
  const datesOf = (name: string) =>
    work
      .filter((row) => row.checklist_tasks_id === task(name))
      .map(({ users_id, start_date }) => [users_id, start_date])
  expect(work).toHaveLength(6)
  expect(datesOf('Collect the papers')).toEqual([[8, '2027-01-01']])
  expect(datesOf('Hand over the keys')).toEqual([[2, '2026-12-30']])
  const cases = backend.rows('case_instance')
  expect(cases.slice(0, running.length)).toEqual(running)
  expect(cases.slice(running.length)).toMatchObject([{ start_date: '2026-12-30' }])

  await client.click('Create Instance Handover of a new lift')
  await until(() => client.reads('Day No'), 'the stored case')
  await client.click('Save')
  await client.see('Everybody has the work of this case already, and gets it once more.')
  expect(backend.rows('assigned_tasks')).toHaveLength(before + 6)
})
