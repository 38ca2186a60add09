/*
 * Runs the real client against a back end in the same process to check both ways of copying a
 * template: at once from the library, and part by part on its own page. The tests act through the
 * texts that a user sees, then compare what was stored and which requests were sent. Those that
 * need failures arrange them before they start the copy, because a failure waits for the next
 * matching request.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { Person, until } from '../../../test/person'

type Client = Awaited<ReturnType<typeof openClient>>

/** Returns the records that were sent to an address. */
const bodies = (client: Client, method: string, address: string): Record<string, unknown>[] =>
  client.sent(method, `tapi/${address}`).map(({ body }) => Object.values(body as object)[0])

/** Returns the active tasks of the last checklist in their order, each with its active subtasks. */
function copied(client: Client) {
  // Rows without an `active` field count as active. Sorting by position matters because rows can
  // be stored out of order: in the test with failures, the second task is stored before the first.
  const active = (table: string, owner: string, id: number) =>
    client.backend
      .rows(table)
      .filter((row) => row[owner] === id && row.active !== false)
      .toSorted((one, other) => Number(one.display_order) - Number(other.display_order))
  // Takes the checklist stored last, so a copy must have been made before. An empty table would
  // throw here.
  const { id } = client.backend.rows('chcklistmasters').at(-1)!
  return active('chcklist_tasks', 'checklist_id', id).map((task) => [
    task.name,
    active('chcklist_subtasks', 'checklist_tasks_id', task.id).map(({ name }) => name),
  ])
}

/** The content of the first sample template. */
const LIFT_CARE = [
  ['Clean the door tracks', ['Car door', 'Landing doors']],
  ['Check the emergency light', []],
  ['Grease the guide rails', ['Upper half', 'Lower half']],
]

/** Opens the library, with functions to copy a template and to find the new checklists. */
async function adopt() {
  const client = await openClient('/templatelibrary')
  // The count lets `added` skip the checklists that were there before. It reads the table anew on
  // each call, so later changes show up too.
  const before = client.backend.rows('chcklistmasters').length
  const start = async () => {
    await client.click('View Weekly care of a lift')
    await client.click('Copy')
  }
  return { client, start, added: () => client.backend.rows('chcklistmasters').slice(before) }
}

test('copies a checklist of the library unchanged', async () => {
  const { client, start, added } = await adopt()
  await start()
  await client.see('Checklist added to your library!')
  expect(copied(client)).toEqual(LIFT_CARE)
  expect(bodies(client, 'POST', 'chcklistmasters')).toEqual([
    {
      name: 'Weekly care of a lift',
      description: 'What a technician looks at in every building',
      templatename: 'process',
      industry: expect.any(String),
      process: expect.any(String),
      entity: '1',
      created_by_id: '1',
    },
  ])
  // Positions count from 1. The task carries the id that the back end gave the checklist, so the
  // checklist has to be stored first.
  expect(bodies(client, 'POST', 'chcklist_tasks')[0]).toEqual({
    name: 'Clean the door tracks',
    description: '',
    checklist_id: added()[0]!.id,
    display_order: 1,
    assignes: [],
    created_by_id: 1,
  })
  await client.click('OK')
  await client.at('/MainChecklist')
})

test('resumes a copy where it failed, and saves nothing twice', async () => {
  const { client, start, added } = await adopt()
  client.fail('GET', 'api/adopt/1/adopt')
  client.loseResponse('POST', 'tapi/chcklistmasters')
  // Each entry is used up by one request, so these two hit the first two tasks: "Clean the door
  // tracks" fails before it reaches the back end, while "Check the emergency light" is stored and
  // only its answer is lost.
  client.fail('POST', 'tapi/chcklist_tasks')
  client.loseResponse('POST', 'tapi/chcklist_tasks')
  client.fail('POST', 'tapi/chcklist_subtasks', 422)
  client.loseResponse('POST', 'tapi/chcklist_subtasks')
  await start()
  await client.see('Not saved')
  // The failed GET comes before anything is created.
  expect(added()).toEqual([])
  await client.click('Try again')
  // The lost answer for the checklist does not end this attempt, which goes on to the tasks and
  // stops there.
  await client.see('Not saved: Clean the door tracks.')
  expect(client.reads('This may not have been saved: Check the emergency light.')).toBe(true)
  expect(client.reads('Please wait')).toBe(false)
  await client.click('Try again')
  await client.see('Not saved: Car door.')
  await client.click('Try again')
  await client.see('Checklist added to your library!')
  // After four attempts and a lost answer to its creation, there is still only one checklist.
  expect(added()).toHaveLength(1)
  expect(copied(client)).toEqual(LIFT_CARE)
})

test('asks before leaving in the middle of a copy, and removes the unfinished checklist', async () => {
  const { client, start, added } = await adopt()
  client.fail('POST', 'tapi/chcklist_tasks')
  await start()
  await client.see('Not saved: Clean the door tracks.')
  // Not awaited yet, since the navigation stays pending until the question is answered. Awaiting
  // it here would block the click on "No".
  const leaving = client.goTo('/welcome')
  await client.click('No')
  await leaving
  expect(client.path).toBe('/templatelibrary')
  void client.goTo('/welcome')
  await client.click('Yes')
  await client.at('/welcome')
  // Taking back sets the checklist inactive and keeps its row. It may end after the new page has
  // opened, hence the wait.
  await until(() => added()[0]?.active === false, 'the checklist to be taken back')
})

/** Waits for the visible row that has this text in a field, or for the empty row if no text is given. */
async function row(text = '') {
  // Hidden lists stay in the document, so rows inside an element with an inline `display: none`
  // are skipped.
  const rows = () =>
    [...document.querySelectorAll('.row-list .line')].filter((line) => !line.closest('[style*="none"]'))
  const texts = (line: Element) => [...line.querySelectorAll('input')].map(({ value }) => value)
  // A text must equal the whole value of one field. Without a text, every field of the row must be
  // empty.
  const found = () => rows().find((line) => (text ? texts(line).includes(text) : !texts(line).join('')))
  await until(() => found() !== undefined, `a row with "${text}"`)
  return new Person(found()!)
}

test("turns a template into a checklist part by part, with the user's changes", async () => {
  const client = await openClient('/master_checklist/from_template/1')
  await client.fill('Checklist', 'Care of the car park')
  await client.click('Save')
  await (await row('Grease the guide rails')).click('Add')
  await (await row()).fill('Task Name', 'Sweep the ramp')
  await client.click('Save')
  await row('Car door')

  // The user changes the tasks after they were saved.
  await client.click('Tasks')
  // The task is already stored, so the next save has to inactivate it, and its two subtasks from
  // the template must disappear with it.
  await (await row('Clean the door tracks')).click('Remove')
  await client.click('Save')
  await (await row('Lower half')).click('Add')
  await (await row()).fill('SubTask Name', 'Gutter')
  await (await row('Gutter')).choose('Task Name', 'Sweep the ramp')
  await (await row('Gutter')).click('Add')
  await (await row()).fill('SubTask Name', 'Brackets')
  await client.click('Save')
  await client.see('Not saved: Brackets. Choose the task.')
  await (await row('Brackets')).choose('Task Name', 'Grease the guide rails')
  await client.click('Save')
  await client.see('Checklist added to your library!')

  expect(copied(client)).toEqual([
    ['Check the emergency light', []],
    ['Grease the guide rails', ['Upper half', 'Lower half', 'Brackets']],
    ['Sweep the ramp', ['Gutter']],
  ])
  // Upper half, Lower half, Gutter and Brackets make four: the save that was stopped for the
  // missing task led to no duplicates.
  expect(client.sent('POST', 'tapi/chcklist_subtasks')).toHaveLength(4)
  expect(bodies(client, 'POST', 'chcklistmasters')).toEqual([
    expect.not.objectContaining({ users_id: expect.anything(), industry: expect.anything() }),
  ])
})

test('assigns the tasks of a role-based template to the chosen people', async () => {
  const client = await openClient('/master_checklist/from_template/3')
  await client.choose('Assign to', 'Farah Khan')
  await client.click('Save')
  await row('Lock the doors')
  await client.click('Save')
  // The template has no subtasks. The user is offered an empty row, but does not have to use it.
  await row()
  await client.see('Subtasks of Closing time')
  await client.click('Save')
  await client.see('Checklist added to your library!')
  const { id } = client.backend.row('users', { name: 'Farah Khan' })
  expect(bodies(client, 'POST', 'chcklistmasters')).toMatchObject([{ users_id: [id], assignees: [id] }])
  expect(bodies(client, 'POST', 'chcklist_tasks')).toMatchObject([{ assignes: [id] }, { assignes: [id] }])
  // The row left empty must not be sent as a subtask.
  expect(client.sent('POST', 'tapi/chcklist_subtasks')).toEqual([])
})
