/*
 * Checks the customer target page, mostly by operating it against a simulated backend and
 * comparing the stored rows. The tests cover repeated saving, the link between the employee and
 * salesman fields, several months for a customer, and locking during a save. Some replace the
 * backend's handler to delay or alter an answer, passing everything else through. One test calls
 * the row selection directly, without a page.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { Person } from '../../../test/person'
import { targetsIn, type TargetRow } from './customer-target'

it('saves the target of a new customer once, even if the first response is lost', async () => {
  const backend = createBackend()
  const client = await openClient('/customer_target', { backend })
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.fill('Target, Sunrise Towers', '500')
  await client.click('Save')
  await client.see('Choose the month for Sunrise Towers')
  await client.click('OK')
  await client.choose('Month, Sunrise Towers', 'Apr')
  // The user sees a failure here, although the backend may already have stored the target of 500.
  client.loseResponse('POST', 'tapi/customer_target_multiple_insert')
  await client.click('Save')
  await client.see('This may not have been saved')
  await client.fill('Target, Sunrise Towers', '600')
  await client.click('Save')
  await client.see('Saved successfully')
  // A single row with the later value shows that the second save did not add another target beside
  // the first.
  expect(backend.rows('customer_target').filter(({ entity_id }) => entity_id === 1)).toMatchObject([
    { target: '600' },
  ])
})

it('shows the only person who can be saved, whether they are chosen as employee or as salesman', async () => {
  const client = await openClient('/customer_target')
  const field = (name: string) => client.valueOf(`${name}, Sunrise Towers`)
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.choose('Salesman, Sunrise Towers', 'Neha Bansal')
  // A chosen salesman takes precedence over the employee when saving, so both fields have to show
  // that person.
  expect([await field('Employee'), await field('Salesman')]).toEqual(['Neha Bansal', 'Neha Bansal'])
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  // Choosing an employee again must clear the salesman. Otherwise the salesman's id would still
  // win, and Neha would be saved instead of Meera.
  expect([await field('Employee'), await field('Salesman')]).toEqual(['Meera Iyer', 'New Employee'])
  await client.choose('Month, Sunrise Towers', 'Apr')
  await client.click('Save')
  await client.see('Saved successfully')
  const { id: employee_id } = client.backend.row('employee', { name: 'Meera' })
  expect(client.backend.rows('customer_target').at(-1)).toMatchObject({ employee_id })
})

test('ignores the targets of other years, but keeps their customers in the list', () => {
  const row = (customer_id: number, year: string | null, target: number) =>
    ({ id: target, customer_id, year, target, Month: 'Apr' }) as TargetRow
  // Each id equals its target, which shows in the result which row was taken.
  const read = [row(1, '2025-26', 5), row(1, '2026-27', 6), row(2, '2025-26', 7), row(3, null, 8)]
  const targets = targetsIn('2026-27', read).map(({ customer_id, id, target }) => [customer_id, id, target])
  // Customer 1 keeps only the row of 2026-27. Customer 3 has no year and still counts as a match.
  // Customer 2 has only another year, so an emptied row is appended after the matches, which is
  // why 2 comes last.
  expect(targets).toEqual([
    [1, 6, 6],
    [3, 8, 8],
    [2, null, null],
  ])
})

it('accepts several months for a customer, but each month only once', async () => {
  const backend = createBackend()
  const client = await openClient('/customer_target', { backend })
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.choose('Month, Sunrise Towers', 'Apr')
  await client.click('Add another month Sunrise Towers')
  // Both rows carry the same labels, so the added one is addressed by its position in the table.
  const further = new Person(document.querySelectorAll('tbody tr')[1]!)
  await further.choose('Month, Sunrise Towers', 'Apr')
  await client.click('Save')
  await client.see('Sunrise Towers has more than one target for Apr')
  await client.click('OK')
  await further.choose('Month, Sunrise Towers', 'May')
  await client.click('Save')
  await client.see('Saved successfully')
  const stored = backend.rows('customer_target').filter(({ entity_id }) => entity_id === 1)
  // The refused save must leave nothing behind, so April and May are stored once each.
  expect(stored.map(({ month }) => month)).toEqual(['Apr', 'May'])
})

it('lets the user change the employee of a new month, but not of a saved one', async () => {
  const client = await openClient('/customer_target')
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.choose('Month, Sunrise Towers', 'Apr')
  await client.click('Save')
  await client.see('Saved successfully')
  await client.click('Add another month Sunrise Towers')
  const further = new Person(document.querySelectorAll('tbody tr')[1]!)
  await further.choose('Employee, Sunrise Towers', 'Vikram Nair')
  await further.choose('Month, Sunrise Towers', 'May')
  await client.click('Save')
  // Counts the requests instead of waiting for the success message, which may still be visible
  // from the first save.
  await expect.poll(() => client.sent('POST', 'tapi/customer_target_multiple_insert')).toHaveLength(2)
  const { id: employee_id } = client.backend.row('employee', { name: 'Vikram' })
  expect(client.backend.rows('customer_target').at(-1)).toMatchObject({ month: 'May', employee_id })
  // The first match is the row that was saved, above the added one.
  const saved = document.querySelector<HTMLInputElement>('[aria-label="Employee, Sunrise Towers"]')!
  expect(saved.readOnly).toBe(true)
})

it('locks its fields while saving, because the targets are reloaded afterwards', async () => {
  const backend = createBackend()
  const { handle } = backend
  let goOn = () => {}
  // The promise runs its callback at once, so goOn already releases the held request when the
  // handler first needs it.
  const isHeld = new Promise<void>((resolve) => (goOn = resolve))
  backend.handle = async (request) => {
    // Only the saving request waits. The page can still load its lists, and the locked state lasts
    // long enough to be observed.
    if (request.url.includes('customer_target_multiple_insert')) await isHeld
    return handle(request)
  }
  const client = await openClient('/customer_target', { backend })
  await client.choose('Employee, Sunrise Towers', 'Meera Iyer')
  await client.choose('Month, Sunrise Towers', 'Apr')
  // Looks the field up each time, because reloading the targets may replace the element.
  const target = () => document.querySelector<HTMLInputElement>('[aria-label="Target, Sunrise Towers"]')!
  expect(target().readOnly).toBe(false)
  await client.click('Save')
  await expect.poll(() => target().readOnly).toBe(true)
  goOn()
  await client.see('Saved successfully')
  await expect.poll(() => target().readOnly).toBe(false)
})

it('offers only employees of sales departments as salesmen, even if switches are sent as text', async () => {
  const backend = createBackend()
  // Takes the department from Neha's own record, so that the altered answer marks hers as a sales
  // department.
  const { name } = backend.row('department', { id: backend.row('employee', { name: 'Neha' }).department_id })
  const { handle } = backend
  backend.handle = async (request) => {
    const answer = await handle(request)
    if (!request.url.includes('/department?')) return answer
    const { data } = JSON.parse(String(answer.body)) as { data: { name: unknown }[] }
    // The text '0' is truthy in JavaScript, so a plain truth test on the switch would offer the
    // employees of every department.
    const rows = data.map((row) => ({ ...row, sales: row.name === name ? '1' : '0' }))
    return { ...answer, body: JSON.stringify({ data: rows }) }
  }
  const client = await openClient('/customer_target', { backend })
  await client.see('Sunrise Towers')
  // The list opens on mousedown at the surrounding field, not at the input itself. The event has
  // to bubble to reach handlers further up.
  document
    .querySelector('[aria-label="Salesman, Sunrise Towers"]')!
    .closest('.v-field')!
    .dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
  // Waiting for Neha first makes sure that the list is filled; otherwise Meera's absence would
  // prove nothing.
  await client.see('Neha Bansal')
  expect(client.text()).not.toContain('Meera Iyer')
})
