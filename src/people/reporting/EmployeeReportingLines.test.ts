/*
 * Drives the page that gives employees their reporting lines, from choosing a head to the stored
 * employee and user rows. Choosing a head also proposes appraisers and a reviewer, so the tests
 * pick one value and check several. Saving covers the ticked rows, and rows that could not be
 * saved stay with their entries for another attempt. The tests insert their own employees before
 * opening the page, then compare what the user sees with the backend and the requests sent.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { $tenant } from '@/frame/requests/http'

it('saves the reporting lines of the ticked employees, and keeps the entries that were not saved', async () => {
  const backend = createBackend()
  // None of the three has a head, and the filled `emp_up_id` marks them as imported. Saving must
  // set that mark to null.
  const [ursula, bertram, kim] = ['Ursula', 'Bertram', 'Kim'].map((name) =>
    backend.insert('employee', { name, empno: 'N1', entity_id: 1, reporting_to: 0, emp_up_id: 'rep_to_1' }),
  )
  const client = await openClient('/employee_mstr/reporting', { backend })
  // Bertram and Ursula get a head here, but Kim does not. The three rows thus end differently in
  // the first save.
  await (await client.beside('Ursula')).choose('Reporting To', 'E009 - Farah Khan')
  await (await client.beside('Bertram')).choose('Reporting To', 'E002 - Vikram Nair')
  await client.click('Save')
  await client.see('Tick the employees')
  await client.click('OK')
  await client.click('Select all')
  await client.see('Save (3)')

  // Fails a single request, so one save contains a success (Ursula), a failure (Bertram) and a row
  // without entries (Kim).
  client.fail('PUT', `tapi/employee/${bertram?.id}`)
  await client.click('Save')
  await client.click('Yes')
  await client.see('Not saved: Bertram')
  await client.see('Please select the Reporting Fields!')
  await client.click('OK')
  // Ursula has left the list because her line was saved. The success message stays away as long as
  // something was not saved.
  expect(client.reads('Ursula')).toBe(false)
  expect(client.reads('Kim')).toBe(true)
  expect(client.reads('Reporting lines saved')).toBe(false)

  // Nothing is chosen again here: Bertram's entries and tick must have survived the failure.
  await client.click('Save')
  await client.click('Yes')
  await client.see('Reporting lines saved')
  await client.see('Showing 1 to 1 of 1 entries')
  const stored = (id?: number) => backend.rows('employee').find((employee) => employee.id === id)
  // Farah is 9, reports to 8, and 8 reports to 2. The appraisers are therefore 9 and 8, and the
  // reviewer is 2.
  expect(stored(ursula?.id)).toMatchObject({
    reporting_to: 9,
    appraisers: 2,
    appraiser1: 9,
    appraiser2: 8,
    reviewer: 2,
    emp_up_id: null,
  })
  // Vikram is 2 and reports to 1, who has no head. With one step above him, there is one
  // appraiser, and 1 becomes the reviewer.
  expect(stored(bertram?.id)).toMatchObject({
    reporting_to: 2,
    appraisers: 1,
    appraiser1: 2,
    appraiser2: null,
    reviewer: 1,
  })
  // The second save must not send Ursula again, and Kim was never sent because she has no head
  // yet.
  expect(client.sent('PUT', `tapi/employee/${ursula?.id}`)).toHaveLength(1)
  expect(client.sent('PUT', `tapi/employee/${kim?.id}`)).toHaveLength(0)

  // The next proposal uses the lines just saved. An empty list can be left without confirmation.
  await client.click('OK')
  // Kim is still ticked from "Select all", so choosing a head is enough before saving.
  await (await client.beside('Kim')).choose('Reporting To', 'N1 - Ursula')
  await client.click('Save')
  await client.click('Yes')
  await client.see('Every employee has a reporting line')
  // Ursula now reports to 9, and 9 to 8. This proposal would be impossible from the lines loaded
  // at the start, when Ursula had no head.
  expect(stored(kim?.id)).toMatchObject({ reporting_to: ursula?.id, appraiser2: 9, reviewer: 8 })
  await client.click('Back')
  await client.at('/employee')
})

// Each person gets an account and an employee row with the same address, so that a saved line can
// also reach the account.
it('refuses lines in which people would report to each other, and updates the accounts of the others', async () => {
  const backend = createBackend()
  const people = ['Ursula', 'Bertram', 'Kim'].map((name) => {
    const person = { name, email: `${name}@acme.co`, entity_id: 1 }
    backend.insert('users', person)
    return backend.insert('employee', { ...person, empno: name, is_user: true })
  })
  const client = await openClient('/employee_mstr/reporting', { backend })
  // Neither choice is circular against the stored lines, as both start without a head. The loop
  // appears only when the two choices are taken together.
  await (await client.beside('Ursula')).choose('Reporting To', 'Bertram - Bertram')
  await (await client.beside('Bertram')).choose('Reporting To', 'Ursula - Ursula')
  await (await client.beside('Kim')).choose('Reporting To', 'E002 - Vikram Nair')
  for (const { name } of people) await client.click(`Select ${String(name)}`)
  await client.click('Save')
  await client.click('Yes')
  await client.see('Not saved: Ursula, Bertram. Employees cannot report to themselves')
  // Accounts refer to the account of the head, so the expected id is read from `users` and is not
  // the employee id 2.
  const { id: reporting_to_id } = backend.row('users', { name: 'Vikram Nair' })
  await expect.poll(() => backend.row('users', { name: 'Kim' })).toMatchObject({ reporting_to_id })
})

it('sets the head of an organisation that starts with several people', async () => {
  const backend = createBackend()
  // The page offers "Reports to no one" while the organisation has no head, so the heads go in
  // again without their mark.
  for (const row of backend.rows('employee'))
    if (row.higher_position) backend.insert('employee', { ...row, higher_position: false })
  const ursula = backend.insert('employee', { name: 'Ursula', empno: 'N1', entity_id: 1 })
  const client = await openClient('/employee_mstr/reporting', { backend })
  await client.click('Select Ursula')
  await client.click('Reports to no one')
  await (await client.beside('Do you want to set Ursula as parent Node?')).click('Yes')
  await client.missAfterwards('Reports to no one')
  expect(backend.row('employee', { id: ursula.id })).toMatchObject({ higher_position: true })
  await client.goTo('/employee')
  await client.see('ADD')
})

it('filters by the name of an appraiser', async () => {
  const backend = createBackend()
  // Two employees share appraiser 2 and Kim has 9, so a working filter removes Kim alone.
  for (const [name, appraiser1] of [
    ['Ursula', 2],
    ['Bertram', 2],
    ['Kim', 9],
  ] as const)
    backend.insert('employee', { name, empno: name, entity_id: 1, appraiser1, reviewer: 1 })
  const client = await openClient('/employee_mstr/reporting', { backend })
  // Waits until the unfiltered list is there. Otherwise Kim's absence later would prove nothing.
  await client.see('Kim')
  await client.choose('Appraiser', 'Vikram Nair')
  await client.click('Search')
  await client.missAfterwards('Kim')
  expect(client.reads('Ursula') && client.reads('Bertram')).toBe(true)
  const [search] = client.sent('GET', 'tapi/employee_multi_filter_reporting')
  // The filter sends the name of the appraiser, not an id.
  expect(search?.query.get('appraiser_1')).toBe('Vikram Nair')
})

it('replaces a head that someone else has chosen in the meantime only after a second "Save"', async () => {
  const backend = createBackend()
  const kim = backend.insert('employee', { name: 'Kim', empno: 'N1', entity_id: 1, emp_up_id: 'rep_to_1' })!
  const client = await openClient('/employee_mstr/reporting', { backend })
  await (await client.beside('Kim')).choose('Reporting To', 'E009 - Farah Khan')
  await client.click('Select all')
  // Goes past the page, like a change by another user after the list was loaded. The page still
  // believes that Kim has no head.
  await $tenant.put(`employee/${kim.id}`, { employee: { reporting_to: 2 } })
  // Reads the row anew on every call, as the poll below needs.
  const headOfKim = () => backend.rows('employee').find(({ id }) => id === kim.id)!.reporting_to
  const save = async () => {
    await client.click('Save')
    await client.click('Yes')
  }
  await save()
  // The stored head is now 2, which is neither the former one (none) nor the chosen one (9), so
  // the first save stops.
  await client.see('Not saved: Kim. Someone else has chosen another head in the meantime.')
  expect(headOfKim()).toBe(2)
  await save()
  await expect.poll(headOfKim).toBe(9)
})
