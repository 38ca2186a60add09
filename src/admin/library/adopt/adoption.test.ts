/*
 * Adopts and updates library templates through the page and then compares the rows in the back
 * end. Most cases first change the back end directly or make chosen requests fail, and then check
 * that nothing is stored twice, lost or brought back. The page has to be opened again after a
 * direct change to the templates, since it shows what it loaded before. The helper that reads a
 * checklist takes the newest one, so its result moves on when a test adopts another.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { signIn } from '../../../../backend/testing'
import { openClient } from '../../../../test/client'
import { $tenant } from '@/frame/requests/http'

type Client = Awaited<ReturnType<typeof openClient>>

/** Returns the active tasks of the newest checklist, each with its active subtasks. */
function copied({ backend }: Client) {
  // A row without the field `active` counts as active, because only an explicit false excludes it.
  const parts = (table: string, owner: string, id: unknown) =>
    backend.rows(table).filter((row) => row[owner] === id && row.active !== false)
  const { id } = backend.rows('chcklistmasters').at(-1)!
  return parts('chcklist_tasks', 'checklist_id', id).map((task) =>
    Object.assign({}, task, {
      subtasks: parts('chcklist_subtasks', 'checklist_tasks_id', task.id).map(({ name }) => name),
    }),
  )
}

/**
 * Fills in the choices that a KPI template leaves open. The name is already given by the template,
 * so tests change it only to avoid a clash.
 */
async function fillKpi(client: Client) {
  await client.choose('Departments', 'Service')
  await client.choose('Designations', 'Technician')
  await client.choose('Unit of measure', 'Percentage')
  await client.choose('Target mode', 'Manual')
  await client.choose('Calculation method', 'AVG')
}

test('adopts a checklist with its schedules, forms and dependencies, even after failed requests', async () => {
  const client = await openClient('/checklist_Template_page')
  const { backend } = client
  // The same object is compared with the copied task at the end, so the schedule must arrive
  // unchanged.
  const plan = { frequency: 'Weekly', day_of_the_week: [2], start_time: ['09:00'], end_time: ['10:00'] }
  const { id: checklist_template_id } = backend.insert('checklist_template', {
    product_code: 'MIROVANE_CHCK',
    name: 'Round',
    template: 'process',
    approval: true,
    industry_id_mutiple: [7],
  })
  const task = (fields: object) => backend.insert('task_template', { checklist_template_id, ...fields })
  const first = task({ name: 'Read', ...plan, form_name: 'Readings', form_data: [{ field_name: 'Meter' }] })
  // The dependency holds the id of a template task. The copy must hold the id of the copied task
  // instead.
  task({ name: 'Tell', dependent_on: first.id })
  // An inactive task of a template must not be copied.
  task({ name: 'Old', active: false })
  const part = { task_template_id: first.id }
  const gate = backend.insert('subtask_template', { ...part, name: 'Gate' })
  backend.insert('subtask_template', { ...part, name: 'Yard', dependent_on: gate.id })
  // The page was opened before the template was inserted. Leaving and returning loads the list
  // again.
  await client.goTo('/welcome')
  await client.goTo('/checklist_Template_page')
  const before = backend.rows('chcklistmasters').length
  const forms = () => backend.rows('form_maintenance').filter(({ form_name }) => form_name === 'Readings')

  // Interrupts the adoption at the checklist, the tasks, the form and the subtasks. A repeated run
  // continues at the step that failed, and looks for a checklist already stored for this template
  // before it creates one.
  client.loseResponse('POST', 'tapi/chcklistmasters')
  client.fail('POST', 'tapi/chcklist_tasks')
  client.loseResponse('POST', 'tapi/form_maintenance')
  client.loseResponse('POST', 'tapi/chcklist_subtasks')
  await client.click('Adopt Round')
  // How many attempts are needed depends on how the failures fall together, so the loop stops as
  // soon as success is shown, and after four rounds at the latest.
  for (let tries = 0; tries < 4 && !client.reads('Adopted Successfully'); tries++) {
    await client.see(/Not saved|not have been saved|Adopted Successfully/)
    if (client.offers('Try again')) await client.click('Try again')
    await client.see(/Not saved|not have been saved|Adopted Successfully/)
  }
  await client.see('Checklist Adopted Successfully!')

  // The slice holds the rows added since the adoption began. `toMatchObject` also compares the
  // length of arrays, so a second checklist would fail here.
  expect(backend.rows('chcklistmasters').slice(before)).toMatchObject([
    { industry: 'General', adopted_version: 1 },
  ])
  // The response to saving the form was lost, yet the repeated run must not store the form again.
  expect(forms()).toHaveLength(1)
  const tasks = copied(client)
  const named = (name: string) => tasks.find((task) => task.name === name)!
  expect(tasks.map(({ name, subtasks }) => [name, subtasks])).toEqual([
    ['Read', ['Gate', 'Yard']],
    ['Tell', []],
  ])
  expect(named('Read')).toMatchObject({ ...plan, default_frequency: 1, task_template_id: first.id })
  // Both ids belong to copies: "Tell" waits for the tenant's own "Read", not for the template
  // task.
  expect(named('Tell')).toMatchObject({ dependent_on: named('Read').id, dependent_adopt: true })
  const subtask = (name: string) => backend.row('chcklist_subtasks', { name })
  expect(subtask('Yard').dependent_on).toBe(subtask('Gate').id)

  await client.click('OK')
  await client.see('Adopted')
  expect(client.offers('Adopt Round')).toBe(false)
})

test('adds only what is new to a checklist, and offers a cancelled update again', async () => {
  const client = await openClient('/checklist_Template_page')
  const names = () => copied(client).map(({ name, subtasks }) => [name, subtasks])
  const before = names()
  // New tasks are saved before subtasks, so this failure leaves tasks behind that the cancellation
  // has to take back.
  client.fail('POST', 'tapi/chcklist_subtasks')
  await client.click('Update Monthly safety walk')
  await client.see('Not saved: Feet and rungs.')
  // Closing after a failure asks for confirmation. "Yes" undoes what the update has stored so far.
  await client.click('Close')
  await client.click('Yes')
  await client.missAfterwards('Sure you want')
  // Polled, because the parts may still be being taken back when the question has disappeared.
  await expect.poll(names).toEqual(before)

  // The version is recorded after all parts are saved, so the cancelled update has left the
  // template marked as behind.
  await client.click('Update Monthly safety walk')
  await client.see('Checklist Updated Successfully!')
  expect(names()).toEqual([
    ['Check the ladders', ['Feet and rungs']],
    ['Check the cables', []],
    ['Open the first aid box', []],
  ])
  await client.click('OK')
  // The offer disappears only when the page knows of the recorded version, which may take a moment
  // after the click.
  await expect.poll(() => client.offers('Update Monthly safety walk')).toBe(false)
})

test('adds what an interrupted update left out, but not what the tenant has deleted', async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  const { id: checklist_template_id } = backend.row('checklist_template', { name: 'Monthly safety walk' })
  const [ladders, cables] = copied(client) as unknown as { id: number; task_template_id: number }[]
  // Stands for a task that the tenant has deleted. It still counts as present when the update
  // compares the tasks, and so must not be copied again.
  await $tenant.put(`chcklist_tasks/${cables!.id}/inactivate`, {})
  // An interrupted update saved only the last of two new tasks, and the last of two new subtasks.
  const task = backend.insert('task_template', { checklist_template_id, name: 'Lock up', description: '' })
  // Both fields name the newest template task, so looking only for higher ids would find nothing.
  // The skipped "Open the first aid box" is found by comparing the whole template with the
  // tenant's tasks.
  const own = { max_template_id: task.id, task_template_id: task.id }
  backend.insert('chcklist_tasks', {
    checklist_id: backend.rows('chcklistmasters').at(-1)!.id,
    name: 'Lock',
    ...own,
  })
  const { task_template_id } = ladders!
  // The same gap among subtasks: "Hooks" is newer than "Feet and rungs", which the checklist still
  // lacks.
  const subtask = backend.insert('subtask_template', { task_template_id, name: 'Hooks', description: '' })
  const copy = { name: 'Hooks', max_template_id: subtask.id, subtask_template_id: subtask.id }
  backend.insert('chcklist_subtasks', { checklist_tasks_id: ladders!.id, ...copy })

  await client.goTo('/checklist_Template_page')
  await client.click('Update Monthly safety walk')
  await client.see('Checklist Updated Successfully!')
  // The order is that of storing, so the parts saved by the interrupted update come first. "Lock"
  // keeps its name and "Lock up" is not added beside it, because copies are matched by template id
  // and not by name.
  expect(copied(client).map(({ name, subtasks }) => [name, subtasks])).toEqual([
    ['Check the ladders', ['Hooks', 'Feet and rungs']],
    ['Lock', []],
    ['Open the first aid box', []],
  ])
})

test('lets new tasks depend on those that the checklist already has', async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  const { id: checklist_template_id } = backend.row('checklist_template', { name: 'Monthly safety walk' })
  const [ladders] = copied(client) as unknown as { id: number; task_template_id: number }[]
  // An inactive template task that the checklist does not have, so a task that depends on it has
  // no copy to wait for.
  const old = backend.insert('task_template', { checklist_template_id, name: 'Old', active: false })
  // Maps the name of each new task to the template task that it depends on.
  const waiting = { 'Lock up': ladders!.task_template_id, 'Tidy up': old.id }
  for (const [name, dependent_on] of Object.entries(waiting))
    backend.insert('task_template', { checklist_template_id, name, dependent_on })

  await client.goTo('/checklist_Template_page')
  await client.click('Update Monthly safety walk')
  await client.see('Checklist Updated Successfully!')
  const awaited = Object.keys(waiting).map((name) => backend.row('chcklist_tasks', { name }).dependent_on)
  // "Lock up" must wait for the tenant's existing ladder task, whose id differs in meaning from
  // the template id given above. "Tidy up" gets 0, which stands for no dependency.
  expect(awaited).toEqual([ladders!.id, 0])
})

test('adopts and updates checklists without duplicates when optional calls and fields are missing', async () => {
  const backend = createBackend({ withProposals: false })
  // Taken out before `handle` is replaced, so that the replacement calls the former function and
  // not itself.
  const { handle } = backend
  // Copies do not record how much of their template they include.
  backend.handle = ({ body, ...request }) =>
    handle({ ...request, body: typeof body === 'string' ? body.replace(/"max_template_id":\d+,/, '') : body })
  const client = await openClient('/checklist_Template_page', { backend })
  const names = () => copied(client).map(({ name, subtasks }) => [name, subtasks])
  // Waits until the offer is gone, so that a later click on the same button belongs to a new
  // version.
  const update = async (name: string) => {
    await client.click(`Update ${name}`)
    await client.see('Checklist Updated Successfully!')
    await client.click('OK')
    await expect.poll(() => client.offers(`Update ${name}`)).toBe(false)
  }
  const owner = await signIn('Platform owner', 'admin', backend)
  // Adds a task to a template and saves a new version of it as the platform owner, then reopens
  // the page so that it loads both.
  const addTask = async (name: string) => {
    const { id } = backend.row('checklist_template', { name })
    backend.insert('task_template', { checklist_template_id: id, name: 'Lock up', description: '' })
    await owner('PATCH', `/api/checklist_template/${id}`, { checklist_template: { version: 3 } })
    await client.goTo('/welcome')
    await client.goTo('/checklist_Template_page')
  }
  await update('Monthly safety walk')
  await addTask('Monthly safety walk')
  // The copies from the first update carry no highest template id. This second one must still
  // recognise them and add "Lock up" alone.
  await update('Monthly safety walk')
  expect(names()).toEqual([
    ['Check the ladders', ['Feet and rungs']],
    ['Check the cables', []],
    ['Open the first aid box', []],
    ['Lock up', []],
  ])

  await client.click('Adopt Weekly care of a lift')
  await client.see('Checklist Adopted Successfully!')
  await client.click('OK')
  // From here on `names` reads the checklist just adopted, as it is now the newest.
  const adopted = names()
  await addTask('Weekly care of a lift')
  await update('Weekly care of a lift')
  expect(names()).toEqual([...adopted, ['Lock up', []]])
})

test('shows and adopts templates although the earlier adoptions cannot be loaded', async () => {
  const client = await openClient('/welcome')
  // Adoptions are loaded three times: to mark the templates, before adopting one, and to mark them again.
  for (let times = 0; times < 3; times++) client.fail('GET', 'tapi/tbl_kpi_additions_filters', 404)
  await client.goTo('/checklist_Template_page?tab_selections_name=kpilist')
  await client.see('could not be loaded')
  // Without the adoptions the page cannot tell what is already adopted, but it must still offer
  // the templates.
  await client.click('Adopt Trapped passengers')
  await fillKpi(client)
  await client.click('Adopt')
  await client.see('KPI added to your library!')
})

test('adopts a KPI under a name not yet used, and assigns it to employees', async () => {
  const client = await openClient('/checklist_Template_page?tab_selections_name=kpilist')
  const { entity_id } = client.backend.rows('tbl_kpi_additions')[0]!
  // This KPI shares the template's name but has no `template_id`. It is therefore no adoption, and
  // the template is still offered; only the name is taken.
  client.backend.insert('tbl_kpi_additions', { kpi_name: 'Trapped passengers', entity_id })
  await client.click('Adopt Trapped passengers')
  await client.click('Adopt')
  await client.see('Field is required')
  // The empty required fields must stop the form before anything is sent.
  expect(client.sent('POST', 'tapi/tbl_kpi_additions')).toEqual([])

  await fillKpi(client)
  await client.click('Add Unit')
  await client.fill('Uom', 'People')
  // The form behind the dialog has buttons too, so the button is looked up beside the dialog's
  // title.
  await (await client.beside('Add Uom')).click('Add')
  await client.see('People saved')
  await client.click('Adopt')
  await client.see('There is already a KPI with this name')
  await client.fill('Name', 'People freed')
  // The client cannot know whether this request was stored. The name is changed before the next
  // attempt, so an earlier row could not be recognised by its new name.
  client.cutOff('POST', 'tapi/tbl_kpi_additions')
  await client.click('Adopt')
  await client.see('cannot be reached')
  client.reconnect()
  await client.fill('Name', 'People freed from lifts')
  await client.click('Adopt')
  await client.see('KPI added to your library!')
  // Leaves out the KPI inserted above, which has no template.
  const kpis = client.backend.rows('tbl_kpi_additions').filter(({ template_id }) => template_id)
  const [kpi] = kpis.slice(-1)
  // One row for this template, under the last name entered, shows that the second attempt did not
  // add another KPI.
  expect(kpis.filter(({ template_id }) => template_id === kpi!.template_id)).toHaveLength(1)
  expect(kpi).toMatchObject({
    kpi_name: 'People freed from lifts',
    uom_id: client.backend.row('uom', { name: 'People' }).id,
    measures: 'Cases in a month',
    target_mode: 'manual',
    calc_method: 'avg',
  })
  const people = () => client.backend.rows('employee_kpis').filter(({ kpi_id }) => kpi_id === kpi!.id)
  // Polled, since the assignments to employees may be stored after the message appears.
  await expect.poll(() => people().length).toBeGreaterThan(0)
})

test('does not adopt a template that a colleague has adopted in the meantime', async () => {
  const client = await openClient('/checklist_Template_page?tab_selections_name=kpilist')
  const { backend } = client
  // KPI and checklist templates share a table but keep their names in different fields.
  const templateOf = (field: string, name: string) =>
    backend.rows('checklist_template').find((row) => row[field] === name)!.id
  // The page must have loaded before the colleague's row is inserted. Otherwise it would show the
  // template as adopted and offer nothing to click.
  await client.see('Trapped passengers')
  const template_id = templateOf('kpi_name', 'Trapped passengers')
  const { entity_id } = backend.rows('tbl_kpi_additions')[0]!
  backend.insert('tbl_kpi_additions', { kpi_name: 'Trapped passengers', template_id, entity_id })
  await client.click('Adopt Trapped passengers')
  await fillKpi(client)
  await client.click('Adopt')
  await client.see('A colleague has adopted this KPI in the meantime.')
  expect(client.sent('POST', 'tapi/tbl_kpi_additions')).toEqual([])
  await client.click('Cancel')

  await client.goTo('/templatelibrary')
  await client.see('Weekly care of a lift')
  // The same race for a checklist. Its adoption reads the adoptions afresh before it creates
  // anything, so it notices this row.
  backend.insert('chcklistmasters', {
    name: 'Lifts',
    entity_id,
    template_id: templateOf('name', 'Weekly care of a lift'),
  })
  await client.click('Adopt Weekly care of a lift')
  await client.see('A colleague has adopted this checklist in the meantime.')
  // Another attempt would meet the same adoption, so none is offered.
  expect(client.offers('Try again')).toBe(false)
  await client.click('OK')
  await client.missAfterwards('adopted this checklist')
  expect(client.sent('POST', 'tapi/chcklistmasters')).toEqual([])
})

test('adopts a meeting only once, even if the response was lost or the user clicks again', async () => {
  const client = await openClient('/checklist_Template_page?tab_selections_name=minutes')
  const name = 'Audit committee'
  const rules = () => client.backend.rows('minutes_tenant').filter((rule) => rule.name === name)
  client.cutOff('POST', 'tapi/minutes_tenant')
  await client.click(`Adopt ${name}`)
  // The connection broke during the request, so the message must leave open whether the meeting
  // was saved.
  await client.see('This may not have been saved')
  client.reconnect()
  // Whatever became of the first request, this click must end in success with a single rule.
  await client.click(`Adopt ${name}`)
  await client.see('Minutes Adopted Successfully')
  await client.click('OK')
  // Unlike a checklist, an adopted meeting can be clicked again. The name already in use then
  // stops a second rule.
  await client.click(`Adopt ${name}`)
  await client.see('Your organisation already has a rule with this name.')
  expect(rules()).toHaveLength(1)
})
