/*
 * Runs the template library from the user's side: a test client clicks and types, while rows in
 * the test backend are seeded beforehand or read afterwards. The tests follow a template from its
 * creation by the platform owner through approval and editing to its adoption by a tenant. Failed
 * and lost requests are set up just before the click that sends them, so each test also shows what
 * a repeated save leaves behind.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'

test('copies checklists with names only, and does not offer updates for them', async () => {
  const client = await openClient('/templatelibrary')
  client.fail('POST', 'tapi/chcklist_subtasks')
  await client.click('Adopt Weekly care of a lift')
  await client.see('Not saved: Car door')
  await client.click('Try again')
  await client.see('Checklist added to your library!')
  const { id } = client.backend.rows('chcklistmasters').at(-1)!
  const tasks = client.backend.rows('chcklist_tasks').filter(({ checklist_id }) => checklist_id === id)
  // The first attempt stopped at a subtask and was repeated. Tasks that the repeat had created
  // again for the same checklist would make this more than three.
  expect(tasks).toHaveLength(3)
  // The body must match in full, so any further defined field in it would fail here.
  expect(client.sent('POST', 'tapi/chcklist_tasks')[0]!.body).toEqual({
    chcklist_tasks: {
      name: 'Clean the door tracks',
      description: '',
      checklist_id: id,
      created_by_id: 1,
      subtask_status: true,
    },
  })
  await client.click('OK')
  await client.see('Adopted')

  const template = client.backend.row('checklist_template', { name: 'Weekly care of a lift' })
  // A row of the same name with a higher version is what could make an update appear.
  client.backend.insert('checklist_template', { ...template, version: 2 })
  await client.goTo('/checklist_Template_page')
  // Waits for the list, because the check below would also pass on a page that is still empty.
  await client.see('Weekly care of a lift')
  expect(client.offers('Update Weekly care of a lift')).toBe(false)
})

test('shows all industries and processes of a checklist', async () => {
  const backend = createBackend()
  // Only the lists are filled, not the single industry_id and process_id.
  backend.insert('checklist_template', {
    product_code: 'MIROVANE_CHCK',
    name: 'Round',
    template: 'process',
    approval: true,
    industry_id_mutiple: [1, 3],
    kpi_process_id: [1, 2],
  })
  const client = await openClient('/templatelibrary', { backend })
  await client.click('View Round')
  // Of the two ids in [1, 3], the first is shown by name and the remaining one is counted.
  await client.see('Lifts and escalators (+1 others)')
  await client.see('Preventive maintenance (+1 others)')
})

test('continues from a new checklist to its tasks, and asks for an industry before it is approved', async () => {
  const client = await openClient('/template_process', { as: 'owner' })
  await client.click('Add checklist')
  await client.fill('Checklist Name', 'Garage')
  client.loseResponse('POST', 'api/checklist_template')
  await client.click('Add')
  // Without its product, this checklist is not in any list.
  await client.see('This may not have been saved')
  await client.fill('Checklist Name', 'Car park')
  await client.click('Add')
  await client.click('YES')
  await client.fill('Task Name', 'Sweep')
  await client.click('Add')
  await client.see('Task added successfully!')
  await client.click('OK')
  const added = client.backend.rows('checklist_template').filter(({ name }) => name === 'Car park')
  // Matching an array also compares its length, so a second "Car park" row would fail.
  expect(added).toMatchObject([{ template: 'process', product_code: 'MIROVANE_CHCK', version: 2 }])
  await client.at(`/task_template/${added[0]!.id}/tasks/?type=process`)
  await client.click('Edit Sweep')
  expect(await client.valueOf('Task Name')).toBe('Sweep')
  await client.fill('Description', 'Every corner')
  await client.click('Save')
  await client.see('Task updated successfully!')
  await client.click('OK')
  await client.see('Every corner')
  await client.goTo('/checklist_Template_page')
  await client.click('Approve Car park')
  // No industry has been chosen yet. The same click gets through once one has been saved below.
  await client.see('Without an industry, no organisation sees this template')
  await client.click('OK')
  await client.choose('Industries', 'Healthcare')
  await client.click('Save')
  await client.see('Checklist Updated Successfully!')
  await client.click('OK')
  await client.click('Approve Car park')
  await client.click('Approve')
  await client.see('Checklist Approved Successfully!')
})

test('offers new tasks to organisations that have the checklist, and replaces its only industry', async () => {
  const backend = createBackend()
  // The industry list has one entry and the process list has two, the two cases that
  // `changedLists` treats differently.
  const { id } = backend.insert('checklist_template', {
    product_code: 'MIROVANE_CHCK',
    name: 'Round',
    template: 'process',
    approval: true,
    version: 3,
    industry_id: 1,
    industry_id_mutiple: [1],
    process_id: 1,
    kpi_process_id: [1, 2],
  })
  const client = await openClient('/templatelibrary', { as: 'owner', backend })
  const edit = async () => {
    await client.click('Edit Round')
    // The form fills in after it opens, so typing has to wait for the loaded name.
    await expect.poll(() => client.valueOf('Checklist Name')).toBe('Round')
  }
  await edit()
  const form = await client.beside('Edit Checklist')
  await form.choose('Industry', 'Healthcare')
  await form.choose('Process', 'Month end closing')
  await client.fill('Task Name', 'Check the roof')
  client.fail('POST', 'api/task_template')
  await client.click('Save')
  await client.see('some of its tasks are not')
  await client.click('Save')
  await client.see('Checklist Library Saved Successfully!')
  await client.click('OK')
  const stored = () => backend.row('checklist_template', { id })
  const healthcare = backend.row('industry', { name: 'Healthcare' }).id
  // Both single fields were changed. The industry list [1] had one entry and was replaced, while
  // [1, 2] stayed. The version went from 3 to 4 only once, although Save was clicked twice.
  expect(stored()).toMatchObject({ version: 4, industry_id_mutiple: [healthcare], kpi_process_id: [1, 2] })

  await edit()
  await client.fill('Description', 'Every week')
  await client.click('Save')
  await client.see('Checklist Library Saved Successfully!')
  // Without a new task, a changed description leaves the version at 4.
  expect(stored()).toMatchObject({ version: 4, description: 'Every week' })
})
