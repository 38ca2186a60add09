/*
 * Works through the plan screens as a user would, with a test client, and then compares what the
 * screen says with the `idp` rows in the backend. Each test creates its own backend and waits for
 * a visible result of a save before it reads a row. The tests on `/idp` cover free text in
 * "Assigned To", where a name must fit one user. The tests on `/profile` cover departments, whose
 * employees become the assignees, and what an edit does to the list of the plan's former owner.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
// Load the panels in advance, because loading them on demand is slow on a busy machine.
import '../profile/TabSector.vue'

it('adds a plan once, with the latest entries, even if the first response is lost', async () => {
  const backend = createBackend()
  // The prefix fits both the first text and the corrected one, so a plan that was added twice is
  // counted twice.
  const plans = () => backend.rows('idp').filter(({ plans }) => String(plans).startsWith('Read drawings'))
  const client = await openClient('/idp', { backend })
  await client.click('ADD')
  await client.fill('Individual Development Plans', 'Read drawings')
  await client.fill('Expected Completion Date', '31-12-2030')
  await client.choose('Status', 'Assigned')
  // The plan is stored although its response never arrives, as the count of one below shows. The
  // second save therefore has to find that row and change it.
  client.cutOff('POST', 'tapi/idp')
  await client.click('Save')
  await client.see('Try again')
  expect(plans()).toHaveLength(1)
  client.reconnect()

  // The text changes between the attempts, so a retry that merely recognised the stored plan and
  // stopped would leave the old text behind.
  await client.fill('Individual Development Plans', 'Read drawings of doors')
  await client.click('Save')
  await client.see('Idp added successfully!')
  // An array in `toMatchObject` also fixes the length, so this fails if the retry added a second
  // row.
  expect(plans()).toMatchObject([{ plans: 'Read drawings of doors', status: 'Assigned' }])
  await (await client.beside('Read drawings of doors')).see('Asha Rao')
})

it('hands over an edited plan if the typed name fits exactly one user, and says otherwise who stays', async () => {
  const backend = createBackend()
  const [meera] = backend.rows('users').filter(({ name }) => String(name).startsWith('Meera'))
  // Without departments, the assignees are ids of users, which is why Meera's id comes from
  // `users`.
  const plan = { plans: 'Read drawings', assignees: [meera!.id], department_list: null, entity_id: 1 }
  backend.insert('idp', { ...plan, completion_date: '2030-12-31', status: 'Assigned' })
  const client = await openClient('/idp', { backend })
  // Saves the plan and returns whether the notice appeared, with the stored assignees and
  // departments. Leaving out `assignee` keeps the field untouched, while '' clears it, so the two
  // are separate cases.
  const save = async (assignee?: string) => {
    await client.click('Edit Read drawings')
    await client.see('Edit Process')
    if (assignee !== undefined) await client.fill('Assigned To', assignee)
    await client.click('Save')
    await client.see('Idp updated successfully!')
    // The notice belongs to the message that "OK" answers, so it is read before that click.
    const says = client.reads('The assignee stays.')
    await client.click('OK')
    const { assignees, department_list } = backend.row('idp', { plans: 'Read drawings' })
    return [says, assignees, department_list]
  }
  // Untouched, cleared or unknown names all leave Meera in place, but only the last two bring up
  // the notice. "imran sheikh" fits one user despite its small letters, so `pickedIn` gives [4].
  expect(await save()).toEqual([false, [meera!.id], null])
  expect(await save('Someone new')).toEqual([true, [meera!.id], null])
  expect(await save('')).toEqual([true, [meera!.id], null])
  expect(await save('imran sheikh')).toEqual([false, [4], []])
})

it('adds a plan for the people shown in its form, even if they come from another plan or were typed', async () => {
  const backend = createBackend()
  const [meera] = backend.rows('users').filter(({ name }) => String(name).startsWith('Meera'))
  backend.insert('idp', { plans: 'Read drawings', assignees: [meera!.id], entity_id: 1 })
  const client = await openClient('/idp', { backend })
  await client.click('Edit Read drawings')
  await client.see('Edit Process')
  // Closing the edit form without saving leaves Meera as the assignee that the add form shows
  // next, which the first case below relies on.
  await client.click('Close')
  const add = async (plan: string, assignee?: string) => {
    await client.click('ADD')
    await client.fill('Individual Development Plans', plan)
    await client.fill('Expected Completion Date', '31-12-2030')
    // Skipped without a name, so that the plan is saved with the assignee the form already shows.
    if (assignee) await client.fill('Assigned To', assignee)
    await client.fill('Status', 'Assigned')
    await client.click('Save')
    await client.see('Idp added successfully!')
    const isKnown = !client.reads('does not fit exactly one user')
    await client.click('OK')
    return [backend.row('idp', { plans: plan }).assignees, isKnown]
  }
  expect(await add('Draw lifts')).toEqual([[meera!.id], true])
  expect(await add('Draw doors', 'imran sheikh')).toEqual([[4], true])
  // A name that fits no user does not prevent saving: the plan is stored without assignees, and
  // the message says so.
  expect(await add('Draw gears', 'A new colleague')).toEqual([undefined, false])
})

it('offers the employees of the selected departments as assignees', async () => {
  const backend = createBackend()
  const client = await openClient('/profile', { backend, as: 'manager' })
  await client.click('View Profile')
  await client.click('Individual Development Plans')
  await client.click('ADD')
  await client.fill('Individual Development Plans', 'Plan a week of visits')
  await client.choose('Department', 'Service')
  await client.choose('Assign to', 'Arjun Mehta')
  await client.choose('Status', 'Yet to Start')
  await client.click('Save')
  await client.see(/5 \. Plan a week of visits Assigned To: Arjun/)
  const [arjun] = backend.rows('employee').filter(({ name }) => name === 'Arjun')
  // The assignee is the id of an employee, not of a user, because a department was selected. The
  // plan itself belongs to the manager, employee 2.
  expect(backend.rows('idp').at(-1)).toMatchObject({ assignees: [arjun!.id], employee_id: 2 })
})

it('says that an employee loses a plan that someone else edits, unless it is assigned to them', async () => {
  const backend = createBackend()
  const { id: employee_id } = backend.row('employee', { name: 'Imran' })
  const plan = { assignees: [], skills: [], department_list: [], status: 'Assigned', entity_id: 1 }
  backend.insert('idp', { ...plan, plans: 'Read drawings', employee_id })
  backend.insert('idp', { ...plan, plans: 'Plan visits', employee_id, assignees: [employee_id] })
  const client = await openClient(`/profile?logged_emp_id_reportees=${employee_id}`, {
    backend,
    as: 'manager',
  })
  await client.click('View Profile')
  await client.click('Individual Development Plans')
  await client.click('Edit Read drawings')
  await client.see('only sees it if you choose them in "Assign to"')
  await client.click('Save')
  await client.missAfterwards('Edit IDP')
  await client.missAfterwards('Read drawings')
  await client.click('Edit Plan visits')
  await client.click('Save')
  await client.missAfterwards('Edit IDP')
  await client.see('Plan visits')
  // Saving makes the manager the owner, so `plansOf` no longer finds a plan for Imran by
  // `employee_id`. "Plan visits" stays in his list through its assignees, while "Read drawings"
  // has none and disappears.
  expect(backend.rows('idp').at(-1)).toMatchObject({ plans: 'Plan visits', employee_id: 2 })
})
