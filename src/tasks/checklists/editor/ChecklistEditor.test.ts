/*
 * Tests the checklist editor on the rendered screen with a simulated backend: typing, ordering and
 * deleting tasks and subtasks, also while requests fail. Many changes are saved without a click on
 * Save, so the tests wait until the backend has the expected rows. `openEditor` provides `stored`,
 * the names of the active tasks in their saved order, to compare with the screen. Where focus,
 * timing or the browser's own handling of a key matters, the tests dispatch DOM events themselves
 * and let the screen settle before they read it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { openClient } from '../../../../test/client'
import { settle, until } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'

// Removes the mocked `offsetHeight` of the drag test, which would otherwise stay on the prototype
// for the tests after it.
afterEach(() => void vi.restoreAllMocks())

async function openEditor(checklist = 'Lift service round', action = 'Edit') {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  await client.see(checklist)
  await client.click(`${action} ${checklist}`)
  // Finds the checklist by the name it was opened with, so a test that renames the checklist has
  // to call this before the new name is saved. Deleted tasks are left out, as they stay in the
  // table with `active` set to false.
  const stored = () => {
    const { id } = client.backend.row('chcklistmasters', { name: checklist })
    return client.backend
      .rows('chcklist_tasks')
      .filter(({ checklist_id, active }) => checklist_id === id && active !== false)
      .sort((a, b) => Number(a.display_order) - Number(b.display_order))
      .map(({ name }) => name)
  }
  return { client, stored }
}

test('loses nothing typed while the server is unavailable, and creates nothing twice', async () => {
  const { client, stored } = await openEditor('Month end')
  const before = stored().length
  // The empty line is numbered after the last task. With 7 stored tasks, `next(1)` is 'Task 8',
  // and `next(2)` is the line that follows once that one is filled.
  const next = (place: number) => `Task ${before + place}`
  client.fail('POST', 'tapi/chcklist_tasks')
  await client.fill(next(1), 'Lost on the way')
  await client.see('Not saved yet: 1')

  // Unlike the failure above, this request does reach the table and only its answer is lost. A
  // retry that simply posted again would create the task twice.
  client.loseResponse('POST', 'tapi/chcklist_tasks')
  await client.fill(next(2), 'Stored without an answer')
  await client.fill(next(3), 'Stored')
  await client.missAfterwards('Not saved yet')
  // Sorted, because the order in which the retries arrive does not matter here. Each name must
  // occur exactly once.
  expect(stored().slice(before).sort()).toEqual(['Lost on the way', 'Stored', 'Stored without an answer'])
})

test('Enter leads to the empty line, and only a real Escape restores the saved name', async () => {
  const { stored } = await openEditor('Month end')
  const fields = () => [...document.querySelectorAll<HTMLInputElement>('.line-row input')]
  await until(() => fields().length > 2, 'the tasks')
  const first = fields()[0]!
  // Events created by a script have `isTrusted` set to false. The property is overridden so that
  // the test can imitate a real key press as well as an artificial one.
  const press = (key: string, isTrusted: boolean) => {
    const event = new KeyboardEvent('keydown', { key, bubbles: true })
    first.dispatchEvent(Object.defineProperty(event, 'isTrusted', { value: isTrusted }))
    return settle()
  }
  first.focus()
  // Only `input` is fired, not `change`, so the text counts as typed but not yet saved. Escape can
  // then go back to the stored name.
  first.value = 'Wrong'
  first.dispatchEvent(new Event('input'))
  await press('Escape', true)
  expect(first.value).toBe(stored()[0])
  first.value = 'Right'
  first.dispatchEvent(new Event('input'))
  await press('Enter', true)
  // The last field is the empty line for a new task.
  expect(document.activeElement).toBe(fields().at(-1))
  await until(() => stored()[0] === 'Right', 'the correction')

  first.value = 'Kept'
  first.dispatchEvent(new Event('input'))
  // The same key without `isTrusted` must leave the typed text alone.
  await press('Escape', false)
  expect(first.value).toBe('Kept')
})

test('Tab leads from a new task to the next line, even if the task could not be saved', async () => {
  const { client, stored } = await openEditor('Month end')
  const fields = () => [...document.querySelectorAll<HTMLInputElement>('.line-row input')]
  await until(() => fields().length > 2, 'the tasks')
  // Returns whether the editor has handled Tab itself. False means that the browser moves the
  // focus, which a dispatched event does not do in a test.
  const press = (field: HTMLInputElement) => {
    field.focus()
    const event = new KeyboardEvent('keydown', { key: 'Tab', bubbles: true, cancelable: true })
    field.dispatchEvent(event)
    return event.defaultPrevented
  }
  expect(press(fields()[0]!)).toBe(false)
  const added = fields().at(-1)!
  added.focus()
  added.value = 'Oil the doors'
  added.dispatchEvent(new Event('input'))
  // In the last line, the editor moves the focus itself once a new task has been typed. The two
  // checks below make sure that the focus is in another field, which is now the last one.
  expect(press(added)).toBe(true)
  await settle()
  expect(document.activeElement).toBe(fields().at(-1))
  expect(document.activeElement).not.toBe(added)
  await until(() => stored().includes('Oil the doors'), 'the new task')
  await client.missAfterwards('Not saved yet')

  client.fail('POST', 'tapi/chcklist_tasks')
  // Keeps the field itself, because `fields().at(-1)` refers to a new empty line as soon as this
  // one is filled.
  const unsaved = fields().at(-1)!
  await client.fill(`Task ${fields().length}`, 'Wash the doors')
  await client.see('Not saved yet: 1')
  // Puts text into the line below the unsaved task, so that the empty line is no longer its direct
  // neighbour.
  fields().at(-1)!.value = 'Paint the doors'
  fields().at(-1)!.dispatchEvent(new Event('input'))
  await settle()
  // Left to the browser, which leads to the next task instead of the empty line.
  expect(press(unsaved)).toBe(false)
})

test('moves a task with the keyboard and saves its position', async () => {
  const { stored } = await openEditor('Month end')
  const [first, second, ...others] = stored()
  const handle = document.querySelector<HTMLElement>(`[aria-label="Arrange Order of ${first}"]`)!
  // Enter picks the task up, the arrow moves it down by one place, and the second Enter drops it.
  // Nobody clicks Save, so dropping must be enough to store the order.
  for (const key of ['Enter', 'ArrowDown', 'Enter'])
    handle.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  await settle()
  await until(() => stored()[0] === second, 'the new order')
  expect(stored()).toEqual([second, first, ...others])
})

test('saves the order after each drag, and saves a failed one later', async () => {
  // Without a real layout, elements have no height. With lines of 40 pixels, the drag of 30 pixels
  // below is enough to pass one neighbour.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(40)
  const { client, stored } = await openEditor('Month end')
  const [first, second, ...others] = stored()
  const dragDown = async (name: unknown) => {
    const handle = document.querySelector<HTMLElement>(`[aria-label="Arrange Order of ${name}"]`)!
    handle.dispatchEvent(new PointerEvent('pointerdown', { clientY: 0, bubbles: true }))
    // A dispatched pointer event does not move the focus as a real press would, so the handle is
    // focused by hand.
    handle.focus()
    // The movement and the release are sent to the window, not to the handle, since the pointer
    // can leave the handle during a drag.
    window.dispatchEvent(new PointerEvent('pointermove', { clientY: 30 }))
    window.dispatchEvent(new PointerEvent('pointerup'))
    await settle()
  }
  await dragDown(first)
  await until(() => stored()[0] === second, 'the new order')

  const { id } = client.backend.row('chcklist_tasks', { name: second })
  // After the first drag, `second` is on top. Dragging it down again restores the original order,
  // but the request for its position fails once, and Save has to repeat it.
  client.fail('PATCH', `tapi/chcklist_tasks/${id}`)
  await dragDown(second)
  await client.see('Not saved yet: 1')
  await client.click('Save')
  await client.see('Saved successfully!')
  expect(stored()).toEqual([first, second, ...others])
})

test('saves positions in the checklists by type only after a move, and puts new tasks last', async () => {
  const client = await openClient('/master_checklist/by_type', { as: 'admin' })
  // Reads the order from the screen. `filter(Boolean)` drops the empty line for a new task.
  const names = () =>
    [...document.querySelectorAll<HTMLInputElement>('.line-row input')]
      .map(({ value }) => value)
      .filter(Boolean)
  await client.click('Month end')
  await until(() => names().length > 2, 'the tasks')
  const [first, second, ...others] = names()
  await client.fill(`Task ${names().length + 1}`, 'Lock the cupboard')
  await until(() => client.sent('POST', 'tapi/chcklist_tasks').length > 0, 'the new task')
  const [{ body } = { body: {} }] = client.sent('POST', 'tapi/chcklist_tasks')
  // Nothing has been moved yet, so the new task is sent without a position.
  expect((body as { chcklist_tasks: object }).chcklist_tasks).not.toHaveProperty('display_order')

  const handle = document.querySelector<HTMLElement>(`[aria-label="Arrange Order of ${first}"]`)!
  for (const key of ['Enter', 'ArrowDown', 'Enter'])
    handle.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  await settle()
  await client.click('Save')
  await client.see('Saved successfully!')
  // Opens the checklist again, so that the names come from what was saved. The new task has to be
  // last although it was created without a position.
  await client.click('Month end')
  await until(() => names().length > 2, 'the tasks again')
  expect(names()).toEqual([second, first, ...others, 'Lock the cupboard'])
})

test('creates a checklist by type only once, even if the first response is lost', async () => {
  const client = await openClient('/master_checklist/by_type', { as: 'admin' })
  await client.click('Add checklist')
  // The server has the checklist, but the editor gets no answer. Saving must still succeed, and
  // without a second row of the same name.
  client.loseResponse('POST', 'tapi/chcklistmasters')
  await client.fill('Checklist', 'Spring cleaning')
  await client.click('Save')
  await client.see('Saved successfully!')
  expect(
    client.backend.rows('chcklistmasters').filter(({ name }) => name === 'Spring cleaning'),
  ).toHaveLength(1)
})

test('keeps a new task at the end after another one was deleted', async () => {
  const { client, stored } = await openEditor('Month end')
  const names = stored()
  await client.click(`Inactivate ${names[1]}`)
  await client.click('Yes')
  // One task is gone, so the empty line has the number that the last task had before: with 7 tasks
  // at first, it is 'Task 7'.
  await client.fill(`Task ${names.length}`, 'Turn off the light')
  const expected = [names[0], ...names.slice(2), 'Turn off the light']
  // The arrays are compared as strings because `===` would compare their identity. A position
  // taken from the number of remaining tasks could equal that of the last one, so the order is
  // what matters here.
  await until(() => String(stored()) === String(expected), 'the order')
})

/** Types into a field and presses a button before any response has arrived. */
async function typeAndPress(client: Awaited<ReturnType<typeof openClient>>, field: string, name: string) {
  const input = document.querySelector<HTMLInputElement>(field)!
  // Imitates what a browser does when a click takes the focus from a field. The text is set again
  // before each event, so that every handler reads it even if an earlier one has changed the
  // field.
  for (const event of ['input', 'change', 'blur']) {
    input.value = 'Typed at last'
    input.dispatchEvent(new Event(event, { bubbles: event !== 'blur' }))
  }
  await client.click(name)
}

test('includes what has just been typed when a button is pressed', async () => {
  const client = await openClient('/MainChecklist')
  await client.click('Add checklist')
  const isNameFocused = () => document.activeElement?.matches('.checklist-fields :first-child input') ?? false
  await until(isNameFocused, 'the focus in the name')
  await client.fill('Task 1', 'Unlock')
  await client.see('These tasks are saved once the checklist has a name.')
  // The first field of the editor is the name of the checklist. Until it is filled, the task typed
  // above is only held on the screen.
  await typeAndPress(client, '.checklist-editor input', 'Save')
  await client.see('Saved successfully!')
  // Save must use the name that was just typed. If it read an older state, it would complain about
  // an empty name.
  expect(client.reads('Checklist Name is Empty.!')).toBe(false)
  expect(client.backend.rows('chcklist_tasks').at(-1)!.name).toBe('Unlock')

  await client.click('Edit Typed at last')
  await client.see('Without a type, these tasks cannot be assigned to anyone.')
  // The new task cannot be stored, so leaving would lose it. Cancel is pressed before the failure
  // is known and has to ask all the same.
  client.fail('POST', 'tapi/chcklist_tasks')
  await typeAndPress(client, '[aria-label="Task 2"]', 'Cancel')
  await client.see('Leave without saving?')
})

// The response is lost either for the subtask itself or for a later step, its frequency. In both
// cases 'Try again' has to continue without repeating what the server already has.
test.each(['tapi/chcklist_subtasks', 'tapi/checklist_frequency'])(
  'assigns a new subtask only once, even if the response to %s is lost',
  async (address) => {
    const { client } = await openEditor()
    const task = client.backend.row('chcklist_tasks', { name: 'Clean the shaft pits' })
    await client.click(`Show SubTasks ${task.name}`)
    client.loseResponse('POST', address)
    await client.fill('SubTask 1', 'Bring a lamp')
    await client.see('Not saved yet: 1')
    await client.click('Try again')
    await client.missAfterwards('Not saved yet')

    const { rows } = client.backend
    const subtasks = rows('chcklist_subtasks').filter(({ name }) => name === 'Bring a lamp')
    expect(subtasks).toHaveLength(1)
    // Finds the rows that belong to the new subtask. Escalations refer to it as `subtask_id`, the
    // other tables as `checklist_subtasks_id`.
    const of = (table: string, field = 'checklist_subtasks_id') =>
      rows(table).filter((row) => row[field] === subtasks[0]!.id)
    // Two frequency rows but one piece of work are right for this task. A repeated step would show
    // up here as higher numbers.
    expect(of('checklist_frequency')).toHaveLength(2)
    const work = of('assigned_tasks')
    expect(work).toHaveLength(1)
    // Escalations count from the day on which the work is due.
    expect(of('esclationtrigger', 'subtask_id')[0]).toMatchObject({
      start_date: work[0]!.start_date,
      esclation_date: work[0]!.start_date,
      esclation_time: '12:30:00',
    })
  },
)

test('gives a new subtask the plan and the assignees of its task', async () => {
  const { client } = await openEditor()
  const task = client.backend.row('chcklist_tasks', { name: 'Read the meters' })
  await client.click('Show SubTasks Read the meters')
  // Showing the subtasks moves the focus to their empty line, so that typing can start at once.
  expect(document.activeElement!.getAttribute('aria-label')).toBe('SubTask 1')
  await client.fill('SubTask 1', 'Write them down')
  await until(
    () => client.backend.rows('chcklist_subtasks').at(-1)?.name === 'Write them down',
    'the subtask',
  )
  await until(() => client.sent('GET', 'tapi/holiday_weekoff_skip_assign_task').length > 0, 'its first work')

  const subtask = client.backend.rows('chcklist_subtasks').at(-1)!
  expect(subtask).toMatchObject({
    checklist_tasks_id: task.id,
    frequency: task.frequency,
    assignes: task.assignes,
  })
  // Only tasks of cases have a response time.
  const [added] = client.sent('POST', 'tapi/chcklist_subtasks')
  // The path goes through the wrapper `chcklist_sub_tasks`, which is spelled differently from the
  // address. With a wrong wrapper, this check would pass without checking anything.
  expect(added!.body).not.toHaveProperty('chcklist_sub_tasks.sla_response')
  const work = client.backend.rows('assigned_tasks').filter((row) => row.checklist_subtasks_id === subtask.id)
  // Each assignee of the task gets a piece of work of their own for the subtask.
  expect(work).toHaveLength((task.assignes as unknown[]).length)
})

test('gives new subtasks the form and the response time of their task, and enters the form', async () => {
  const { client } = await openEditor('Handover of a new lift')
  const { id } = client.backend.row('chcklist_tasks', { name: 'Hand over the keys' })
  const taken = {
    form_name: 'Keys',
    form_data: [{ field_name: 'Number', field_type: 'Numeric' }],
    sla_response: 2,
    sla_response_timespan: 'days',
  }
  // Stored directly on the server before the subtasks are shown, so the new subtasks can take
  // these values over from their task.
  await $tenant.put(`chcklist_tasks/${id}`, { chcklist_tasks: taken })
  await client.click('Show SubTasks Hand over the keys')
  // Runs twice to show that each subtask gets its own entry. The number of POSTs equals `place`,
  // so the second subtask must not reuse or repeat the first one's entry.
  for (const place of [1, 2]) {
    await client.fill(`SubTask ${place}`, `Key ${place}`)
    await until(() => client.sent('POST', 'tapi/form_maintenance').length === place, 'the entry')
    const subtask = client.backend.row('chcklist_subtasks', { name: `Key ${place}` })
    expect(subtask).toMatchObject(taken)
    // `toEqual` allows no additional fields. The entry names both the task and the subtask, and
    // here it includes the entity.
    expect(client.sent('POST', 'tapi/form_maintenance').at(-1)!.body).toEqual({
      form_maintenance: {
        form_name: 'Keys',
        checklist_id: 2,
        checklist_tasks_id: id,
        checklist_subtasks_id: subtask.id,
        updated_by: '1',
        entity: '1',
      },
    })
  }
})

test('keeps unsaved subtasks on the screen, and asks before leaving while a name is being typed', async () => {
  const { client } = await openEditor()
  await client.click('Show SubTasks Read the meters')
  client.fail('POST', 'tapi/chcklist_subtasks')
  await client.fill('SubTask 1', 'Write them down')
  await client.see('Not saved yet: 1')
  // Showing other subtasks tries the save again, and this failure makes that attempt fail, too.
  // The unsaved subtask must still be counted, and the next click finally stores it.
  client.fail('POST', 'tapi/chcklist_subtasks')
  await client.click('Show SubTasks Test the brakes')
  await client.see('Not saved yet: 1')
  await client.click('Show SubTasks Test the brakes')
  await client.missAfterwards('Not saved yet')
  expect(client.backend.rows('chcklist_subtasks').at(-1)!.name).toBe('Write them down')

  const name = document.querySelector<HTMLInputElement>('.checklist-editor input')!
  name.value = 'Lift round'
  // Without a `change` event, the name is still being typed and has not been saved.
  name.dispatchEvent(new Event('input', { bubbles: true }))
  // Not awaited, because the navigation cannot finish before the question is dealt with.
  void client.goTo('/my_profile')
  await client.see('Leave without saving?')
  // Completes the typing, which saves the name. The page is then left without an answer to the
  // question, as nothing is unsaved any more.
  name.dispatchEvent(new Event('change', { bubbles: true }))
  await until(() => !client.path.startsWith('/MainChecklist'), 'the next page')
  expect(client.backend.rows('chcklistmasters').map((row) => row.name)).toContain('Lift round')
})

test('asks whether to delete the assigned work when a task is deleted', async () => {
  const { client, stored } = await openEditor()
  const task = client.backend.row('chcklist_tasks', { name: 'Check the machine rooms' })
  const open = () =>
    client.backend
      .rows('assigned_tasks')
      .filter((row) => row.checklist_tasks_id === task.id && row.status === 'assigned').length
  // Makes sure that there is work to delete. Otherwise the final count of 0 would prove nothing.
  expect(open()).toBeGreaterThan(0)
  await client.click('Inactivate Check the machine rooms')
  await client.see('Task successfully deleted. Future tasks will not be added.')
  // The task is deleted, but removing its work fails once. The message has to tell the two apart,
  // and 'Try again' must finish the second part.
  client.fail('DELETE', `tapi/delete_existing_assign_task/${task.id}/task_delete`)
  await client.click('Yes')
  await client.see('Check the machine rooms is deleted, but people still have the work they got from it.')
  await client.click('Try again')
  await client.see('Task Deleted Successfully')
  expect(stored()).not.toContain('Check the machine rooms')
  expect(open()).toBe(0)
  // They are there again when the task is activated.
  const subtasks = client.backend
    .rows('chcklist_subtasks')
    .filter((row) => row.checklist_tasks_id === task.id)
  // The subtasks remain active in the table although their task is deleted.
  expect(subtasks.map(({ active }) => active)).toEqual([true, true])
  await until(() => client.sent('POST', 'analytics/api/update_sync_datas').length === 1, 'the report rows')
})

test('offers the SLA of a case task again after its last subtask is deleted', async () => {
  const { client } = await openEditor('Handover of a new lift')
  await client.click('Show SubTasks Train the caretaker')
  for (const name of ['Explain the emergency call', 'Free somebody from the cabin']) {
    await until(() => client.offers(`Inactivate ${name}`), 'the subtask')
    // Checked before each deletion: as long as one subtask is left, the task does not offer an SLA
    // of its own.
    expect(client.offers('Set SLA Train the caretaker')).toBe(false)
    await client.click(`Inactivate ${name}`)
    await until(() => !client.offers(`Inactivate ${name}`), 'its deletion')
  }
  await until(() => client.offers('Set SLA Train the caretaker'), 'the button')
  // The flag on the stored task has to follow as well, not just the button on the screen.
  expect(client.backend.row('chcklist_tasks', { name: 'Train the caretaker' }).subtask_status).toBe(false)
})

test('keeps the editor open if the name is taken, and restores the saved name if the field is empty', async () => {
  const { client, stored } = await openEditor('Month end')
  const [first] = stored()
  // A task cannot be renamed to nothing. The emptied field goes back to the stored name.
  await client.fill('Task 1', '')
  await until(
    () => document.querySelector<HTMLInputElement>('.line-row input')!.value === first,
    'the stored name',
  )
  const name = document.querySelector<HTMLInputElement>('.checklist-editor input')!
  // The name of another checklist, which the server refuses as a duplicate.
  name.value = 'Lift service round'
  name.dispatchEvent(new Event('input', { bubbles: true }))
  name.dispatchEvent(new Event('change', { bubbles: true }))
  await client.click('Save')
  await client.see("'Lift service round' already exists!")
  // Gives a mistaken success message time to appear before the test checks that there is none.
  await settle()
  expect(client.reads('Saved successfully!')).toBe(false)
  await client.click('OK')
  // Closing the message about the duplicate empties the field. Only after the next Save has
  // complained about the empty name does the stored 'Month end' come back.
  expect(name.value).toBe('')
  await client.click('Save')
  await client.see('Checklist Name is Empty.!')
  expect(client.reads('Saved successfully!')).toBe(false)
  await client.click('OK')
  expect(name.value).toBe('Month end')
  await client.fill('Checklist', 'End of the month')
  await client.click('Save')
  await client.see('Saved successfully!')
  expect(client.backend.rows('chcklistmasters').map(({ name }) => name)).toContain('End of the month')
})

test('allows no changes to a checklist that is only viewed', async () => {
  const { client } = await openEditor('Lift service round', 'View')
  // Waits for the tasks first. Before they are loaded, the buttons below would be missing in any
  // case, and the checks would mean nothing.
  await until(() => client.offers('Show SubTasks Check the machine rooms'), 'the tasks')
  expect(client.offers('Save')).toBe(false)
  expect(client.offers('Inactivate Check the machine rooms')).toBe(false)
  expect(client.offers('Arrange Order of Check the machine rooms')).toBe(false)
  expect(document.querySelector<HTMLInputElement>('.line-row input')!.readOnly).toBe(true)
})
