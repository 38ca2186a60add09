/*
 * Checks the org chart at two levels: the building of trees directly, and moving, inactivating and
 * filtering through the whole page against a simulated backend. Page tests act by visible labels
 * and then compare the backend's rows. Changes to user accounts are polled, because they may
 * arrive after the success message.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { orgTrees, type Branch, type OrgNode } from './org-nodes'

const outline = ({ node, children }: Branch): string =>
  children.length ? `${node.id}(${children.map(outline).join(' ')})` : String(node.id)

test('shows everyone once, even if heads are missing or report to each other', () => {
  const nodes = [
    [1, 0],
    [2, 1],
    [3, '2'],
    [4, 99],
    [5, 6],
    [6, 5],
  ].map(([id, pid]) => ({ id, pid }) as OrgNode)
  // Employee 3 finds its head although the pid is text, because ids are compared as strings. Head
  // 99 is unknown, so 4 starts its own tree. 5 and 6 name each other, so neither is a natural
  // root; 5 comes first and takes 6 as its child.
  expect(orgTrees(nodes).map(outline)).toEqual(['1(2(3))', '4', '5(6)'])
})

it('moves an employee to a new head, and updates the user account and the history', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/org_chart', { backend })
  await client.click('More for Vikram Nair')
  await client.click('Move to another head')
  await client.choose('Reporting head', 'Imran Sheikh')
  await client.click('Move')
  await client.see('Employee cannot be moved')
  // The refusal has to come before any request, so the stored head stays untouched.
  expect(client.sent('PUT', 'tapi/employee/2')).toHaveLength(0)

  await client.choose('Reporting head', 'Rajesh Kumar')
  await client.click('Move')
  await client.see('Employee moved successfully')
  expect(backend.rows('employee').find(({ id }) => id === 2)).toMatchObject({ reporting_to: 6 })
  const rajesh = backend.rows('users').find(({ email }) => email === 'rajesh@acme.co')
  // A function rather than a value, so that each poll looks the account up again.
  const account = () => backend.rows('users').find(({ email }) => email === 'vikram@acme.co')
  // The account refers to the head's user id, whereas the employee record above holds the head's
  // employee id.
  await expect.poll(() => account()).toMatchObject({ reporting_to_id: rajesh!.id })
  expect(backend.rows('employee_histories')).toMatchObject([{ employee_id: 2, reporting_to: 6 }])
})

it('inactivates an employee together with the user account', async () => {
  const backend = createBackend()
  const client = await openClient('/org_chart', { backend })
  await client.click('More for Vikram Nair')
  await client.click('Inactivate')
  const question = await client.beside('Do you want to inactivate')
  await question.see('Reportees left without a head: 3.')
  await question.see('The user account will be switched off.')
  await question.click('Inactivate')
  await client.see('Employee Inactivated successfully')
  await expect.poll(() => backend.row('users', { name: 'Vikram Nair' }).active).toBe(false)
})

it('shows only the employees of the selected departments', async () => {
  const client = await openClient('/org_chart')
  await client.see('Asha Rao')
  await client.choose('Department', 'Service')
  await client.see('Imran Sheikh')
  expect(client.reads('Kavita Joshi')).toBe(false)
})
