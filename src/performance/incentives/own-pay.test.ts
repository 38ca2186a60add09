/*
 * Checks that users who report to someone cannot choose themselves or adjust their own amounts.
 * Two tests change the user by storing another `LOGGED_EMP_ID`. `useOwnPay` reads it once, when it
 * is called, so a page must be opened after the change. The tests wait for a colleague's name
 * before they check who is offered, because nobody is offered while a list is still loading.
 */
import { expect, test } from 'vitest'
import { session } from '@/frame/session/session'
import { openClient } from '../../../test/client'
import IncentiveReport from './reports/IncentiveReport.vue'

test.each([
  ['/incentive_detail', 'Select'],
  ['/incentive', 'Edit'],
  ['/set_incentive', 'Select'],
])('on %s, users can select everyone else, and themselves if they report to no one', async (page, button) => {
  const client = await openClient('/home')
  const offersBoth = async () => {
    await client.goTo(page)
    await client.see('Arjun Mehta')
    return ['Vikram Nair', 'Arjun Mehta'].map((name) => client.offers(`${button} ${name}`))
  }
  expect(await offersBoth()).toEqual([true, true])
  await client.goTo('/home')
  // Continue as an administrator who reports to someone.
  const vikram = client.backend.row('employee', { name: 'Vikram' })
  session.store({ LOGGED_EMP_ID: String(vikram.id) })
  expect(await offersBoth()).toEqual([false, true])
})

test('does not let users set their own goals', async () => {
  const client = await openClient('/home')
  const farah = client.backend.row('employee', { name: 'Farah' })
  session.store({ LOGGED_EMP_ID: String(farah.id) })
  await client.goTo(`/set_incentive?tab_selection=kpi_based&employee_id=${farah.id}`)
  await client.see('Gopal Verma')
  expect([client.offers('Farah Khan'), client.offers('Gopal Verma')]).toEqual([false, true])
  // The address asks for Farah to be preselected, so a missing row is not enough: she must not be
  // counted as chosen either.
  expect(client.reads('Employees chosen: 0')).toBe(true)
})

test('lets a manager adjust the amounts of others, but never copies them to the manager', async () => {
  const client = await openClient('/welcome', { as: 'manager' })
  await client.show('/reports', IncentiveReport, {})
  await client.fill('Adjustment of Imran Sheikh', '70')
  // The manager's row must be on the page, or the missing field below would prove nothing.
  expect(client.reads('Vikram Nair')).toBe(true)
  const adjustable = ['Imran Sheikh', 'Vikram Nair'].map((name) =>
    Boolean(document.querySelector(`[aria-label="Adjustment of ${name}"]`)),
  )
  expect(adjustable).toEqual([true, false])
  await client.click('Copy the adjustment of Imran Sheikh to all below')
  await client.click('Save')
  await client.see('Saved Successfully!')
})
