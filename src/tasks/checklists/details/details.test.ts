/*
 * Tests the dialogs that set the form, the SLA, the assignees, the KPIs and the visits of
 * checklist tasks, using the rendered screen and a simulated backend. A typical test opens the
 * editor, acts on a dialog by its visible labels, and then compares the rows and requests that the
 * backend has recorded. Faults are queued with `client.fail` or `client.loseResponse` before the
 * click that sends the request, and a further click shows what a retry repeats. Some tests also
 * call the helpers for KPIs and visits directly, without a screen.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { withOtherForms } from '../../../../test/other-forms'
import { until, type Person } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'
import { departmentsOf, kpisOfOthers, type Kpi } from './kpis-of'
import { hasTicks, ticksOf, toggled, visitRows } from './visits'

/** Opens the editor of a checklist, with functions that find its saved tasks and subtasks. */
async function openEditor(checklist: string, backend = createBackend()) {
  const client = await openClient('/MainChecklist', { as: 'admin', backend })
  await client.see(checklist)
  await client.click(`Edit ${checklist}`)
  // Searches the table anew at each call, so an assertion after a save reads the current row. The
  // first row with the name wins. Despite the `!`, the result is undefined at run time while there
  // is no such row, which lets a test wait for a task to appear.
  const row = (table: string, name: string) => client.backend.rows(table).find((one) => one.name === name)!
  const task = (name: string) => row('chcklist_tasks', name)
  const subtask = (name: string) => row('chcklist_subtasks', name)
  return { client, task, subtask }
}

/**
 * One dialog remains after the visits dialog has closed, so the visits test waits for 1 and not
 * for 0.
 */
const openDialogs = () => document.querySelectorAll('.v-dialog.v-overlay--active').length

test('copies the form of a task to its subtasks, and retries only those that failed', async () => {
  const { client, task, subtask } = await openEditor('Lift service round')
  const { id } = task('Check the machine rooms')
  const [oil, motors] = ['Look for oil under the gears', 'Listen to the motors'].map(subtask)
  await client.click('Set Form Check the machine rooms')
  await until(() => client.offers('Save'), 'the form')
  expect(await client.valueOf('Form Name')).toBe('Machine room')

  await client.fill('Form Name', 'Rooms')
  // Only one of the two subtasks fails, and only once, so the first click leaves a mixture of
  // saved and unsaved records for the second click to complete.
  client.fail('PUT', `tapi/chcklist_subtasks/${motors!.id}`)
  const dialog = await client.beside('Form of Check the machine rooms')
  await dialog.click('Save')
  await client.see('Not saved: Listen to the motors.')
  await dialog.click('Save')
  await client.see('Saved successfully!')

  // Save was clicked twice, yet the records that succeeded at first got one PUT each.
  // `recordWrites` makes this possible: it remembers the fields sent to each address and skips a
  // repetition of the same fields.
  expect(client.sent('PUT', `tapi/chcklist_tasks/${id}`)).toHaveLength(1)
  expect(client.sent('PUT', `tapi/chcklist_subtasks/${oil!.id}`)).toHaveLength(1)
  const { form_data } = task('Check the machine rooms')
  for (const { name } of [oil!, motors!])
    expect(subtask(String(name))).toMatchObject({ form_name: 'Rooms', form_data })
  // People answer the form in the subtasks, too.
  const entries = () => client.backend.rows('form_maintenance').filter((one) => one.checklist_tasks_id === id)
  // The list of all forms is updated in the background, so the success message can appear before
  // the entries exist. Three are expected: one for the task and one for each of its two subtasks.
  await until(() => entries().length === 3, 'the entries')
  // The entry of the task itself is sent without `checklist_subtasks_id`, so a missing value is
  // turned into null to be comparable.
  const entered = entries().map((one) => [one.form_name, one.checklist_subtasks_id ?? null])
  expect(entered).toEqual([null, oil!.id, motors!.id].map((subtask) => ['Rooms', subtask]))
})

test('rejects an incomplete form, and registers a new one only once despite retries', async () => {
  const { client, task } = await openEditor('Lift service round', withOtherForms(createBackend()))
  const { id } = task('Read the meters')
  await client.click('Set Form Read the meters')
  const dialog = await client.beside('Form of Read the meters')
  await dialog.fill('Form Name', 'Meters')
  await dialog.fill('Field Name', 'Building')
  await dialog.choose('Field Type', 'List')
  await dialog.click('Save')
  // A field of type 'List' needs options. The missing ones must be noticed before anything is
  // sent, hence the count of zero PUTs.
  await dialog.see('Field is required')
  expect(client.sent('PUT', `tapi/chcklist_tasks/${id}`)).toHaveLength(0)

  await dialog.fill('Options for List', 'A,B')
  // Two different faults: the entry is stored but its response gets lost, while the PUT of the
  // task is refused. The retry has to repeat the second without duplicating the first.
  client.loseResponse('POST', 'tapi/form_maintenance')
  client.fail('PUT', `tapi/chcklist_tasks/${id}`)
  await dialog.click('Save')
  await client.see('Not saved')
  await dialog.click('Save')
  await client.see('Saved successfully!')
  // Settings that were not touched are stored with their defaults, so the field has seven keys
  // although only its name, type and options were entered.
  expect(task('Read the meters').form_data).toEqual([
    {
      field_name: 'Building',
      field_type: 'List',
      option_list: 'A,B',
      yes_no: null,
      optional_or_mad: 0,
      invertform_radio: false,
      ipval: '',
    },
  ])
  const entries = () => client.backend.rows('form_maintenance').filter((one) => one.checklist_tasks_id === id)
  // The PATCH shows that `write` looked for the entry after the lost response and found it.
  // Without this wait, the count below could pass before a second POST had been sent. While there
  // are no entries, the address ends in 'undefined' and matches no request.
  await until(() => client.sent('PATCH', `tapi/form_maintenance/${entries()[0]?.id}`).length > 0, 'the entry')
  expect(entries()).toHaveLength(1)
})

test('leaves out the entity of a form that is created in the checklists by type', async () => {
  const client = await openClient('/master_checklist/by_type', { as: 'admin' })
  await client.see('Month end')
  await client.click('Month end')
  await client.click('Set Form Post the cash book')
  const dialog = await client.beside('Form of Post the cash book')
  await dialog.fill('Form Name', 'Cash')
  await dialog.fill('Field Name', 'Balance')
  await dialog.choose('Field Type', 'Numeric')
  await dialog.click('Save')
  await client.see('Saved successfully!')
  const [{ body } = { body: {} }] = client.sent('POST', 'tapi/form_maintenance')
  // `Object.keys` keeps the order of insertion, so this fixes the order of the fields as well as
  // their number. Neither an entity nor `checklist_subtasks_id` may appear, the latter because the
  // form belongs to a task.
  expect(Object.keys((body as { form_maintenance: object }).form_maintenance)).toEqual([
    'form_name',
    'checklist_id',
    'checklist_tasks_id',
    'updated_by',
  ])
})

test('lets a case task depend on any other task', async () => {
  const { client, task } = await openEditor('Handover of a new lift')
  await client.click('Set SLA Hand over the keys')
  const dialog = await client.beside('SLA of Hand over the keys')
  // The response time is emptied on purpose, so that the first Save below is refused with 'Enter a
  // number'.
  await dialog.fill('Response Time', '')
  await dialog.click('Dependent On')
  // Vuetify shows the options of an open select in an overlay outside the dialog, so they are
  // searched in the whole document and clicked through `client`.
  const offered = () => [...document.querySelectorAll('[role="option"]')].map((option) => option.textContent)
  await until(() => offered().length > 0, 'the options')
  // The task that is being edited, 'Hand over the keys', is missing from the options because it
  // cannot wait for itself.
  expect(offered()).toEqual([
    'No Dependency',
    'Collect the papers',
    'Make the test run',
    'Train the caretaker',
  ])
  await client.click('No Dependency')
  await dialog.click('Save')
  await dialog.see('Enter a number')
  await dialog.fill('Response Time', '3')
  await dialog.choose('Unit', 'Hours')
  await dialog.click('Save')
  await until(() => task('Hand over the keys').sla_response === 3, 'the SLA')
  // The labels differ from what is stored: 'Hours' becomes 'hrs', and 'No Dependency' becomes 0,
  // not null.
  expect(task('Hand over the keys')).toMatchObject({ sla_response_timespan: 'hrs', dependent_on: 0 })
})

test('prevents circular dependencies, even through a third task', async () => {
  const { client, task } = await openEditor('Handover of a new lift')
  const [papers, run, keys] = ['Collect the papers', 'Make the test run', 'Hand over the keys'].map(task)
  // Writes a dependency straight to the server, without going through the dialog and its checks.
  const waits = (id: unknown, dependent_on: unknown) =>
    $tenant.put(`chcklist_tasks/${id}`, { chcklist_tasks: { dependent_on } })
  // Builds a chain in which the keys wait for the test run, the test run waits for the papers, and
  // the papers wait for nothing. Making the papers wait for the keys would close the circle,
  // although neither task names the other directly.
  await waits(papers!.id, 0)
  await waits(run!.id, papers!.id)
  await waits(keys!.id, run!.id)
  await client.click('Set SLA Collect the papers')
  const dialog = await client.beside('SLA of Collect the papers')
  await dialog.choose('Dependent On', 'Hand over the keys')
  await dialog.click('Save')
  await client.see('Hand over the keys already depends on Collect the papers.')
  // Still the 0 that was set above, so the refused choice has not reached the server.
  expect(task('Collect the papers').dependent_on).toBe(0)
})

test('assigns the subtasks of a case task to the same people', async () => {
  const { client, task, subtask } = await openEditor('Handover of a new lift')
  await client.click('To Assign Train the caretaker')
  const dialog = await client.beside('Assign Train the caretaker')
  await dialog.choose('Assign to', 'Imran')
  await dialog.click('Save')
  await client.see('Assigned successfully!')
  const { assignes, department_list } = task('Train the caretaker')
  expect(assignes).toHaveLength(2)
  expect(subtask('Explain the emergency call')).toMatchObject({ assignes, department_list })

  // A reassignment treats subtasks differently from 'To Assign'. The task gets other people, while
  // the subtask must still have the `assignes` that were read after the first dialog.
  await client.click('Reassign Train the caretaker')
  const reassignment = await client.beside('Reassign Train the caretaker')
  await reassignment.choose('Department', 'Accounts')
  await reassignment.choose('Assign to', 'Select All')
  await reassignment.click('Save')
  await client.see('Subtasks keep their assignees. Use "To Assign" to change them.')
  expect(subtask('Explain the emergency call').assignes).toEqual(assignes)
})

test('names assignees from departments that are not chosen, but not those who have left', async () => {
  const backend = createBackend()
  // Tariq is active and Ravi is not. Both are created without a department, so no choice of
  // departments can bring up their names.
  const [colleague, former] = [true, false].map((active) =>
    backend.insert('users', { name: active ? 'Tariq' : 'Ravi', entity_id: 1, active }),
  )
  const papers = backend.row('chcklist_tasks', { name: 'Collect the papers' })
  const { client } = await openEditor('Handover of a new lift', backend)
  await client.click('To Assign Collect the papers')
  await (await client.beside('Assign Collect the papers')).click('Cancel')
  // The dialog was opened and cancelled before the two new users were assigned. Up to this point,
  // no request for users may go out without an `entity_id`.
  expect(client.sent('GET', 'tapi/users').filter(({ query }) => !query.has('entity_id'))).toEqual([])

  await $tenant.put(`chcklist_tasks/${papers.id}`, {
    chcklist_tasks: { assignes: [colleague!.id, former!.id] },
  })
  await client.click('To Assign Collect the papers')
  const dialog = await client.beside('Assign Collect the papers')
  await dialog.see('Tariq')
  // Ravi is inactive, so his place in the selection is labelled 'No longer in use' instead of his
  // name. Choosing that label takes the place of an assertion.
  await dialog.choose('Assign to', 'No longer in use')
})

// In each case, `change` edits an open dialog while `theirs` is stored by somebody else, and
// `both` is what the task must contain in the end. The first case combines the new form name with
// a colleague's field 'Oil', the second a colleague's KPI 99 with a newly chosen one.
test.each([
  {
    opens: 'Set Form Check the machine rooms',
    dialog: 'Form of Check the machine rooms',
    change: (dialog: Person) => dialog.fill('Form Name', 'Rooms'),
    theirs: { form_data: [{ field_name: 'Oil', field_type: 'Text', optional_or_mad: 0 }] },
    both: { form_name: 'Rooms', form_data: [{ field_name: 'Oil' }] },
  },
  {
    opens: 'Assign kpi Read the meters',
    dialog: 'KPIs of Read the meters',
    async change(dialog: Person) {
      await dialog.choose('KPI Department', 'Accounts')
      await dialog.choose('KPI', 'Bills paid in time')
    },
    theirs: { tbl_kpi_additions_id: [99] },
    both: { tbl_kpi_additions_id: [99, expect.any(Number)] },
  },
])(
  '$opens: keeps what a colleague has changed in the meantime',
  async ({ opens, dialog, change, theirs, both }) => {
    const { client, task } = await openEditor('Lift service round')
    // Gets the name of the task from the label of the button: 'Set Form Check the machine rooms'
    // gives 'Check the machine rooms'. A case with another button needs its prefix in this
    // pattern.
    const name = opens.replace(/^(Set Form|Assign kpi) /, '')
    await client.click(opens)
    const form = await client.beside(dialog)
    // The dialog has to be ready before the colleague's change is stored. Otherwise it could load
    // that change as its starting point, and there would be no conflict to test.
    await until(() => form.offers('Save'), 'the form')
    await change(form)
    await $tenant.put(`chcklist_tasks/${task(name).id}`, { chcklist_tasks: theirs })
    await form.click('Save')
    await client.see('Saved successfully!')
    // `toMatchObject` ignores additional keys but compares the length of arrays, so a lost or
    // doubled field or KPI makes this fail.
    expect(task(name)).toMatchObject(both)
  },
)

test('reassigns all tasks that have assignees, and changes nothing else', async () => {
  const { client, task } = await openEditor('Month end')
  // Creates the counterexample: a task without assignees, which 'All tasks with assignees' must
  // skip. It has to be stored before the dialog opens, hence the wait below.
  await client.fill('Task 8', 'Close the books')
  await until(() => Boolean(task('Close the books')), 'a task without people')
  const before = task('Sign the payments')
  await client.click('Reassign Sign the payments')
  const dialog = await client.beside('Reassign Sign the payments')
  expect(dialog.offers('Save')).toBe(false)
  await dialog.choose('Department', 'Service')
  await dialog.choose('Assign to', 'Imran')
  await dialog.click('All tasks with assignees')
  await dialog.click('Save')
  await client.see('Reassigned successfully! Use "Assign To" to give them the work.')
  const after = task('Sign the payments')
  expect(after.assignes).toHaveLength(1)
  expect(after.assignes).not.toEqual(before.assignes)
  // 'Service' was chosen in the dialog, but the departments stored with the task stay as they
  // were. Only the people are replaced.
  expect(after.department_list).toEqual(before.department_list)
  expect(task('Post the cash book').assignes).toEqual(after.assignes)
  expect(task('Close the books').assignes ?? []).toEqual([])
})

test('links a task to KPIs of the chosen departments', async () => {
  const { client, task } = await openEditor('Lift service round')
  await client.click('Assign kpi Read the meters')
  const dialog = await client.beside('KPIs of Read the meters')
  await dialog.choose('KPI Department', 'Accounts')
  await dialog.choose('KPI', 'Bills paid in time')
  await dialog.click('Save')
  await client.see('Saved successfully!')
  expect(task('Read the meters').tbl_kpi_additions_id).toHaveLength(1)

  const kpi = (id: number, ...dept_list: number[]): Kpi => ({ id, kpi_name: '', dept_list })
  // The fourth KPI has null instead of a list of departments, which has to count as measuring
  // none.
  const kpis = [kpi(1, 5, 6), kpi(2, 6), kpi(3, 7), { ...kpi(4), dept_list: null }]
  // Ids are compared as strings, so '1' and 2 both match. KPI 1 gives 5 and 6, KPI 2 gives 6
  // again, and the duplicate is dropped.
  expect(departmentsOf(kpis, ['1', 2])).toEqual([5, 6])
  // KPIs 1 and 2 measure department 6 and are left out. KPI 3 measures only 7, and KPI 4 measures
  // nothing.
  expect(kpisOfOthers(kpis, ['6'])).toEqual([3, 4])
})

test('replaces all visits of a task, restores them after a failure, and warns if that fails too', async () => {
  const { client, task } = await openEditor('Lift service round')
  const { id } = task('Read the meters')
  const stored = () =>
    client.backend
      .rows('chckvisitFrequency')
      .filter(({ task_id }) => task_id === id)
      .map(({ frequency, visit_no }) => [frequency, visit_no ?? null])
  const open = async () => {
    await client.click('Visit Reference Read the meters')
    return client.beside('Visit Reference - Read the meters')
  }

  let dialog = await open()
  await until(() => dialog.offers('Save'), 'the visits')
  await dialog.click('Save')
  // Saving without a ticked visit sends no rows at all, not even the row that `visitRows` returns
  // for the 270-day round.
  expect(client.sent('POST', 'tapi/multipleInsert/chckvisitFrequency')).toHaveLength(0)
  await dialog.click('Monthly Visit 3')
  await dialog.click('Quarterly Visit 2')
  // The rows are stored, but the dialog cannot know it. The second Save must replace them, since
  // adding to them would give six rows instead of three.
  client.loseResponse('POST', 'tapi/multipleInsert/chckvisitFrequency')
  await dialog.click('Save')
  await client.see('This may not have been saved')
  await dialog.click('Save')
  await until(() => openDialogs() === 1, 'the end of the dialog')
  // The last row was not ticked by anyone: `visitRows` adds the 270-day round, frequency 5, with
  // null when none of its visits is chosen.
  const both = [
    [1, 3],
    [3, 2],
    [5, null],
  ]
  expect(stored()).toEqual(both)

  dialog = await open()
  await until(() => dialog.offers('update'), 'the stored visits')
  // Unticks the monthly visit. The dialog keeps this state through the failures below, so the
  // final update stores only the other two rows.
  await dialog.click('Monthly Visit 3')
  client.fail('DELETE', `tapi/deleteChecklistData/${id}`)
  await dialog.click('update')
  await client.see('Not saved')
  expect(stored()).toEqual(both)
  // The previous visits are restored. If that fails too, closing the dialog needs a confirmation.
  client.fail('POST', 'tapi/multipleInsert/chckvisitFrequency')
  await dialog.click('update')
  // The count covers the whole test, including the earlier saves. Waiting for the number of rows
  // alone would not do, because there are three before the update begins as well.
  await until(
    () => client.sent('POST', 'tapi/multipleInsert/chckvisitFrequency').length === 5,
    'the way back',
  )
  await until(() => stored().length === 3, 'the former visits')
  // One failure is for the new visits and one for the attempt to restore the former ones. The old
  // rows are deleted by then, so the task is left without visits.
  for (let times = 0; times < 2; times++) client.fail('POST', 'tapi/multipleInsert/chckvisitFrequency')
  await dialog.click('update')
  await until(() => stored().length === 0, 'the loss')
  await dialog.click('CLOSE')
  await client.see('not saved')
  await client.click('Stay')
  // Staying in the dialog keeps the ticks, so one more update makes up for the loss.
  await dialog.click('update')
  await until(() => openDialogs() === 1, 'the end of the dialog')
  expect(stored()).toEqual([
    [3, 2],
    [5, null],
  ])
})

test('allows only one choice for the visits every 270 days', () => {
  // Frequency 5 is the 270-day round. Ticking visit 2 replaces visit 1 instead of joining it, and
  // ticking 2 again leaves nothing.
  const alternate = toggled(toggled(ticksOf([]), 5, 1), 5, 2)
  expect(visitRows(alternate, {})).toEqual([{ frequency: 5, visit_no: 2 }])
  expect(toggled(alternate, 5, 2)[5]).toEqual([])
  // Stored numbers may arrive as strings, and of several visits in this round only the first is
  // kept: ['2', '1'] becomes [2]. A stored null is filtered out, so a task with nothing but that
  // row counts as having no ticks.
  expect(ticksOf([{ frequency: '5', visit_no: ['2', '1'] }])[5]).toEqual([2])
  expect(hasTicks(ticksOf([{ frequency: 5, visit_no: [null] }]))).toBe(false)
})
