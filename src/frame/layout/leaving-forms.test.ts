/*
 * Checks when a form with unsaved entries asks before it is left, and what its saving does to the
 * browser's history. Navigation is started without waiting for it where the question has to be
 * answered first. To test a save that overlaps with leaving, the backend's answer or the opening
 * of the next page is held back until the test releases it.
 */
import { expect, test, vi } from 'vitest'
import { openClient } from '../../../test/client'
import { settle } from '../../../test/person'
import { session } from '../session/session'

const QUESTION = 'Leave without saving?'

test.each([
  ['a master of the organisation', '/region/add', 'Region'],
  ['a master of lift maintenance', '/area_mstr/add', 'Area Name'],
  ['an employee', '/employee_mstr/add', 'Employee Name'],
])('asks before the user leaves the changed form for %s', async (_, path, label) => {
  const client = await openClient(path)
  const before = await client.valueOf(label)
  await client.fill(label, 'Coast')
  // This is not awaited yet, because the navigation ends only after the question has been
  // answered. Awaiting it here would block the test.
  const leaving = client.goTo('/show_list')
  await client.see(QUESTION)
  await client.click('Stay')
  await leaving
  expect(client.path).toBe(path)
  expect(await client.valueOf(label)).toBe('Coast')

  // With its first value back in the field, the form counts as unchanged, so the next navigation
  // passes without a question.
  await client.fill(label, before)
  await client.goTo('/show_list')
  await client.at('/show_list')
})

test.each([
  ['an employee', '/employee', '/employee_mstr/add', 'Employee Name'],
  ['a help-desk service', '/service', '/service/add', 'Service'],
  ['a goal', '/show_list', '/business_plan?flag=add', 'Goal Statemnet'],
])('the back button asks before it discards what was typed for %s', async (_, before, path, label) => {
  const client = await openClient(before)
  await client.goTo(path)
  await client.fill(label, 'Coast')
  // The browser has already moved when the router hears of it, unlike with a link. "Stay"
  // therefore has to bring the form's address back as well as its entries.
  history.back()
  await client.see(QUESTION)
  await client.click('Stay')
  await client.missAfterwards(QUESTION)
  expect(client.path).toBe(path)
  expect(await client.valueOf(label)).toBe('Coast')
})

test("the browser's forward button leaves a form after the question, and the next form asks again", async () => {
  const client = await openClient('/region/add')
  await client.goTo('/branch')
  // Going back from the branches leaves an entry ahead of the form, which the forward button
  // needs.
  history.back()
  await client.at('/region/add')
  await client.fill('Region', 'Coast')
  history.forward()
  await client.see(QUESTION)
  await client.click('Leave')
  await client.at('/branch')

  await client.goTo('/region/add')
  await client.fill('Region', 'Coast')
  // The question stays open at the end of the test, so this promise is deliberately not awaited.
  void client.goTo('/branch')
  await client.see(QUESTION)
})

test("the browser's back button does not reopen a saved form", async () => {
  const client = await openClient('/show_list')
  await client.goTo('/region/add')
  await client.fill('Region', 'Coast')
  await client.click('Add')
  await client.at('/region')
  // The list has taken the place of the form: the history "/show_list", "/region/add" has become
  // "/show_list", "/region". One step back therefore skips the form.
  history.back()
  await client.at('/show_list')

  await client.goTo('/item_mstr/edit/5')
  await client.fill('Brand', 'Otto')
  await client.click('Save')
  await client.click('Back to the list')
  await client.at('/item_mstr')
  history.back()
  await client.at('/show_list')
})

test("editing several records adds their list to the browser's history only once", async () => {
  const client = await openClient('/show_list')
  await client.goTo('/region')
  // Two rounds are needed to see whether entries pile up. If each save added the list again, the
  // steps back at the end would meet "/region" more than once before "/show_list".
  for (const name of ['East', 'West']) {
    const region = client.backend.insert('region', { name })
    await client.goTo(`/region/edit/${region.id}`)
    await client.fill('Region', `Far ${name}`)
    await client.click('Update')
    await client.at('/region')
  }

  await client.goTo('/lift_customer')
  await client.goTo('/customer_view/1?mode=edit')
  await client.fill('Billing Name', 'Far East')
  await client.click('Next')
  await client.see('Type of Building')
  await client.click('Update')
  await client.at('/lift_customer')
  history.back()
  await client.at('/region')
  history.back()
  await client.at('/show_list')
})

test('asks only if the record has been changed, and no longer after saving', async () => {
  const client = await openClient('/region')
  const region = client.backend.insert('region', { name: 'East' })
  await client.goTo(`/region/edit/${region.id}`)
  // Typing the stored name again is no change, so leaving must not ask.
  await client.fill('Region', 'East')
  await client.goTo('/region')
  await client.at('/region')

  await client.goTo(`/region/edit/${region.id}`)
  await client.fill('Region', 'Far East')
  await client.click('Update')
  await client.at('/region')
  expect(client.reads(QUESTION)).toBe(false)
})

test('signing out and switching the entity ask before they change the session', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  const client = await openClient('/region/add')
  await client.fill('Region', 'Coast')
  // The copy shows later that "Stay" came before a change to the session, for the switch as well
  // as for signing out.
  const before = { ...localStorage }

  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await client.see(QUESTION)
  await client.click('Stay')
  await client.click('Account of')
  await client.click('Sign out')
  await client.see(QUESTION)
  await client.click('Stay')
  expect({ ...localStorage }).toEqual(before)
  expect(reload).not.toHaveBeenCalled()

  await client.click('Account of')
  await client.click('Sign out')
  await client.see(QUESTION)
  // One answer is enough, although signing out also opens another page: the changes are dropped
  // before the navigation to "/login".
  await client.click('Leave')
  await client.at('/login')
  expect(session.text('TOKEN')).toBe('')
  reload.mockRestore()
})

/** Fills in a new region and clicks "Add". The request waits until the returned function is called. */
async function addSlowly(client: Awaited<ReturnType<typeof openClient>>) {
  // The original function is kept first, because the replacement calls it. Looking it up on the
  // backend later would make the replacement call itself.
  const { handle } = client.backend
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  client.backend.handle = async (request) => {
    // Only POST requests wait. Reads, such as a check of the name, are still answered, so the form
    // gets as far as saving.
    if (request.method === 'POST') await held
    return handle(request)
  }
  await client.fill('Region', 'Coast')
  await client.click('Add')
  return answer
}

test('a save that finishes after the user has left does not change the page', async () => {
  const client = await openClient('/region/add')
  const answer = await addSlowly(client)
  const leaving = client.goTo('/branch')
  await client.see(QUESTION)
  await client.click('Leave')
  await leaving

  answer()
  // The row shows that the backend has finished the save. `settle` then gives the form time to
  // react, since a wrong page change could only come after that.
  await expect.poll(() => client.backend.rows('region').some(({ name }) => name === 'Coast')).toBe(true)
  await settle()
  expect(client.path).toBe('/branch')
})

test.each([
  ['opens its list', '/region', 'Region'],
  ['goes back to its list', '/uom', 'Uom'],
])('saves nothing again and does not ask while a saved form %s', async (_, list, field) => {
  const client = await openClient(list)
  await client.goTo(`${list}/add`)
  await client.fill(field, 'Coast')
  // Holding the list back keeps the saved form on the screen, long enough to change it and click
  // "Add" a second time.
  const open = client.holdNextPage()
  await client.click('Add')
  await expect.poll(() => client.writes).toHaveLength(1)
  await client.fill(field, 'Coast 2')
  await client.click('Add')
  await settle()
  open()
  await client.at(list)
  expect(client.writes).toHaveLength(1)
})

test('the user can leave without answering if the save finishes in the meantime', async () => {
  const client = await openClient('/region/add')
  const answer = await addSlowly(client)
  const leaving = client.goTo('/branch')
  await client.see(QUESTION)

  // Nobody clicks "Stay" or "Leave". Once the save is done nothing is unsaved, so the waiting
  // navigation continues and the question closes.
  answer()
  await leaving
  await client.at('/branch')
  await client.missAfterwards(QUESTION)
})
