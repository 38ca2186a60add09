/*
 * Signs in to a fresh backend for each case and checks, through its HTTP calls, whose incentive
 * rows a role can read and whose it can adjust. A second test checks that an employee with an
 * active payroll can't get another, by activation or by creation.
 */
import { expect, test } from 'vitest'
import { createBackend } from './backend'
import type { Row } from './engine/store'
import { signIn } from './testing'

test.each([
  ['Manager', 'Vikram Meera Imran Arjun Farah Gopal Ravi Sanjay', 200],
  ['User', 'Meera Sanjay', 403],
  ['Technician', 'Imran', 403],
])('a %s sees what %s earn, and corrects it or not', async (role, names, status) => {
  const backend = createBackend()
  const call = await signIn(role, 'acme', backend)
  const idOf = (name: string) => backend.rows('employee').find((row) => row.name === name)!.id
  const line = names.split(' ').map(idOf)

  // Asks for every employee by id, so a report that merely obeyed the query would return people
  // outside `line`.
  const everybody = backend.rows('employee').map(({ id }) => `employee_id[]=${id}`)
  const asked = ['entity_id=1', ...everybody].join('&')
  const seen = await Promise.all(
    [
      'incentives?active=true&entity_id=1',
      'incentive_detail/basic_filter?active=true&entity_id=1',
      'frequency_detail/basic_filter?active=true&entity_id=1',
      `get_usp_incentive_report?${asked}`,
      `get_non_appraisals_incentive_report?${asked}`,
      'get_emp_appraisaltrend?entity_id=1',
    ].map(async (address) => {
      const rows = (await call('GET', `/tapi/${address}`)).body.data as Row[]
      // Only an explicit null drops a row; rows without this field stay, and their person is read
      // from whichever id field they have.
      return rows
        .filter(({ final_incentive_amount }) => final_incentive_amount !== null)
        .map(({ employee_id, emp_id, id }) => employee_id ?? emp_id ?? id)
    }),
  )
  expect(seen[0]!.toSorted()).toEqual(line.toSorted())
  expect(seen.at(-1)).toContain(line[0])
  // The other addresses may return fewer people than `line`, but nobody else.
  expect(seen.flat().filter((id) => !line.includes(Number(id)))).toEqual([])

  const adjust = async (name: string) => {
    const adjustment = { emp_id: idOf(name), adjustment: '100.00', entity: 1 }
    const address = '/tapi/incentive_report_multiple_insert'
    return (await call('POST', address, { incentive__report: [adjustment] })).status
  }
  // The last name is Sanjay for a Manager (200) and for a User (403); Kavita is in none of the
  // lists.
  expect([await adjust(names.split(' ').at(-1)!), await adjust('Kavita')]).toEqual([status, 403])
})

test('nobody is on the payroll twice', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const payrolls = backend.rows('incentives')
  const former = payrolls.find(({ active }) => !active)!
  const current = payrolls.find(({ active, employee_id }) => active && employee_id === former.employee_id)!

  const activate = () => call('PUT', `/tapi/incentives/${former.id}/activate`, {})
  const { employee_id } = former
  // Both refusals need `current` to be still active, so they come before it is inactivated.
  expect((await activate()).status).toBe(422)
  expect((await call('POST', '/tapi/incentives', { incentive: { employee_id } })).status).toBe(422)
  await call('PUT', `/tapi/incentives/${current.id}/inactivate`, {})
  expect((await activate()).status).toBe(200)
})
