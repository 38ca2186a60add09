/*
 * Drives the landing page at '/show_list' the way a person would, against a test backend whose
 * rows and sent requests the tests can inspect and whose answers they can make fail. Most tests
 * start with openLanding, act through visible labels, and then compare the messages on screen with
 * the stored rows. Work done on another device is simulated by writing to the same backend through
 * $tenant, which the open page does not notice until it asks again. Steps that wait, such as see
 * and until, come before plain checks such as reads, offers and open, which look only at the
 * current state.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { settle, until } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { dayjs, PICKER_DATE, shownDate, today } from '@/kit/values/dates'

// Undoes the spies on the clock, the visibility and the touch points. Without it, usePhone in one
// test would make the following tests run as on a phone.
afterEach(() => void vi.restoreAllMocks())

const NAME = 'Walk through the workshop'
const FAST_FORWARD = 'Settle overdue tasks'
/**
 * A function, so that the day is worked out when a test needs it and not when the module loads.
 */
const yesterday = () => dayjs().subtract(1, 'day').format(PICKER_DATE)

/**
 * Waits for the task before looking up its row, so that tests start with loaded lists. The
 * returned open reads the table again at each call and can therefore be compared before and after
 * a step. It keeps only rows with the status 'assigned', whoever they belong to, so completed,
 * abandoned and reassigned rows drop out.
 */
async function openLanding() {
  const client = await openClient('/show_list', { as: 'manager', width: 1440 })
  await client.see(NAME)
  const task = client.backend.row('chcklist_tasks', { name: NAME })
  const open = () =>
    client.backend
      .rows('assigned_tasks')
      .filter(({ checklist_tasks_id, status }) => checklist_tasks_id === task.id && status === 'assigned')
  return { client, open }
}

/** Types the last day and clicks "apply". The click leaves the field, which completes a short date. */
function applyUntil(day: string) {
  // The second input of the filter form is the last day; the first one is the start of the period.
  const form = document.querySelector('form:has(.filters)')!
  const field = form.querySelectorAll('input')[1]!
  field.value = day
  // Setting a value from code fires no events, so both are dispatched by hand. They bubble in
  // order to reach listeners on surrounding elements as well.
  for (const event of ['input', 'change']) field.dispatchEvent(new Event(event, { bubbles: true }))
  form.querySelector<HTMLElement>('[type="submit"]')!.click()
}

/** Simulates returning to the page some seconds after it was loaded. */
function comeBack({ after }: { after: number }) {
  // Seconds become milliseconds: 60 puts the clock 60,000 ms ahead. Listeners run synchronously
  // inside dispatchEvent, so they see the later time, while whatever runs after mockRestore sees
  // the real one. Two calls in a row therefore do not add up.
  const at = Date.now() + after * 1000
  const clock = vi.spyOn(Date, 'now').mockReturnValue(at)
  document.dispatchEvent(new Event('visibilitychange'))
  clock.mockRestore()
}

const usePhone = () => vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(5)

test('does not call a day empty before its work has arrived', async () => {
  const backend = createBackend()
  const { handle } = backend
  // The promise runs its callback at once, so fail already holds the resolver when the first
  // request arrives. It resolves instead of rejecting, because the handler has to go on and answer
  // with a 500.
  let fail = () => {}
  const failure = new Promise<void>((resolve) => (fail = resolve))
  backend.handle = async (request) => {
    if (!request.url.includes('tasks_assigned')) return handle(request)
    await failure
    return { status: 500, headers: {}, body: '{}' }
  }
  const client = await openClient('/show_list', { as: 'manager', width: 1440, backend })
  // The headings are on screen while the request for the tasks is still held back. This is the
  // moment at which a day must not be called empty.
  await client.see('Delayed Today Upcoming')
  expect(client.reads('Nothing')).toBe(false)

  fail()
  await client.see('The tasks could not be loaded.')
  expect(client.reads('Upcoming')).toBe(false)
  // The held promise stays resolved, so a retry through the replaced handler would get a 500 at
  // once. The original handler has to be back before the click.
  backend.handle = handle
  await client.click('Try again')
  await client.see(NAME)
})

test('removes closed work from the lists immediately, and creates its next date on a retry', async () => {
  const { client, open } = await openLanding()
  const [lapsed] = open()
  await client.click(`Complete ${NAME}`)
  await client.fill('Comments', 'Swept')
  // Only the request that creates the next date fails; the one that closes the task goes through.
  // That is why open() is empty below: the old row is closed and no new one exists yet.
  client.fail('POST', 'tapi/assigned_tasks')
  await client.click('Complete')
  await client.see(`${NAME} is closed, but its next date is missing.`)
  expect(client.offers(`Complete ${NAME}`)).toBe(false)
  expect(open()).toEqual([])

  await client.click('Try again')
  await client.see('Completed successfully!')
  await client.see(`${NAME} Next date:`)
  await client.see('To settle all missed dates at once')
  await client.click('OK')
  await client.see(NAME)
  // Once the message is dismissed, the focus has to land inside a list item, so that keyboard
  // users can carry on with the next card.
  await until(() => document.activeElement?.closest('li') !== null, 'the next card')
  expect(open()).toHaveLength(1)
  // Takes the last request that closed the row, and checks that the comment typed before the
  // failure was sent with it.
  const [closing] = client.sent('PUT', `tapi/assigned_tasks/${lapsed!.id}`).slice(-1)
  expect(closing!.body).toMatchObject({
    assigned__tasks: { status: 'completed', remarks: 'Swept', delayed: true },
  })
  // The newest trigger has to start on the same date as the newly created open row, which shows
  // that both were made for the same next date.
  expect(client.backend.rows('esclationtrigger').at(-1)).toMatchObject({ start_date: open()[0]!.start_date })
  expect(JSON.stringify(client.backend.rows('mails').at(-1))).toContain(NAME)
})

test('keeps a comment when another task is closed, and asks before discarding it', async () => {
  const { client } = await openLanding()
  // Looks up the card again at each use, because the lists change between the uses.
  const card = () => client.beside('Answer open calls')
  await client.click('Complete Answer open calls')
  await (await card()).fill('Comments', 'Two are waiting')
  // Showing the work of someone else would drop the comment, so the page asks first. "Stay" keeps
  // both the user and the comment.
  await client.choose('Work of', 'Imran Sheikh')
  await client.see('Leave without saving?')
  await client.click('Stay')

  await client.click(`Complete ${NAME}`)
  await client.click('Complete')
  await client.see('Completed successfully!')
  await client.click('OK')
  await client.click('Complete Answer open calls')
  expect(await (await card()).valueOf('Comments')).toBe('Two are waiting')

  // Other views leave the comment where it is, so they open without a question.
  await client.click('Items')
  await client.see('Select Task from left Section')
  await client.click('Lists')
  const comments = () => [...document.querySelectorAll('textarea')].map(({ value }) => value)
  // Polls because the lists may need a moment to show again after the switch from "Items".
  await expect.poll(comments).toContain('Two are waiting')
})

test('restores the comment, the action and the answers if a phone has reloaded the page', async () => {
  // Comes before the page opens, so that it runs as on a phone from the start.
  usePhone()
  const client = await openClient('/show_list', { as: 'technician', width: 1440 })
  /** Opens the page again as after a reload in the background, which leaves only what was kept. */
  async function reload() {
    // Hiding the page is the signal to keep what was typed. The spy can be removed right after the
    // event, since the listeners have already run by then.
    const view = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
    document.dispatchEvent(new Event('visibilitychange'))
    view.mockRestore()
    // Copies the kept entries before the page is left and writes them back afterwards. What
    // leaving in the regular way does to them then makes no difference, just as in a real reload,
    // where no such step takes place.
    const kept = Object.entries({ ...localStorage }).filter(([key]) => key.startsWith('rescued_'))
    if (client.reads('Temperature')) await client.click('Close')
    // Not awaited, because the navigation may be held up by the question whether to leave, which
    // is answered only below. The wait ends with whichever comes first, the new page or the
    // question.
    void client.goTo('/welcome')
    await until(() => client.path === '/welcome' || client.offers('Leave'), 'the next page')
    if (client.offers('Leave')) await client.click('Leave')
    await client.at('/welcome')
    for (const [key, entry] of kept) localStorage.setItem(key, String(entry))
    await client.goTo('/show_list')
  }
  /** The card of the task, which is the only one with this button. */
  const card = () => client.beside('Upload')
  await client.click('Complete Check the machine rooms')
  await (await card()).fill('Comments', 'Warm')
  await (await client.beside('Sunrise Towers')).fill('Comments', 'Full load')
  await reload()
  await client.see('Restored from')
  expect(await (await card()).valueOf('Comments')).toBe('Warm')
  expect(await (await client.beside('Sunrise Towers')).valueOf('Comments')).toBe('Full load')
  // Opens the questions of the task, which are part of closing it. The second reload thus happens
  // with an answer typed but not saved.
  await client.click('Complete')
  await client.fill('Temperature', '-18')
  await reload()
  // The action is not chosen again after the reload. That "Complete" can be clicked straight away
  // shows that the chosen action was restored too.
  await client.click('Complete')
  await client.see('Restored from')
  expect(await client.valueOf('Temperature')).toBe('-18')
}, 60_000)

test('warns that next dates may fall on a day off, unless the user may not see the days off', async () => {
  const backend = createBackend()
  const { handle } = backend
  // The handler reads this variable at each request, so assigning 500 later changes the answers
  // without replacing the handler again.
  let status = 403
  backend.handle = async (request) =>
    request.url.includes('weekoff') ? { status, headers: {}, body: '{}' } : handle(request)
  const client = await openClient('/show_list', { as: 'manager', width: 1440, backend })
  await client.see(NAME)
  // Gives a late warning time to appear. Without this wait, the check below could pass simply
  // because the answer had not arrived.
  await settle()
  expect(client.reads('Next dates may fall on one')).toBe(false)

  // A 403 means that the user may not see the days off, which is no reason to warn. A 500 is a
  // real failure. Leaving the page and opening it again makes it ask once more.
  status = 500
  await client.goTo('/welcome')
  await client.goTo('/show_list')
  await client.see('The days off could not be loaded. Next dates may fall on one.')
  backend.handle = handle
  await client.click('Try again')
  await client.missAfterwards('Next dates may fall on one')
})

test('plans the next date of a task by its own plan, even if another one was chosen since', async () => {
  const { client } = await openLanding()
  const { id } = client.backend.row('chcklist_tasks', { name: 'Plan the routes' })
  const open = () =>
    client.backend
      .rows('assigned_tasks')
      .find(({ checklist_tasks_id, status }) => checklist_tasks_id === id && status === 'assigned')
  // Remembers the row that is open now, so that the next one can be told apart by its id.
  const late = open()!
  await client.click('Complete Plan the routes')
  await client.click('Calendar')
  await client.click('Lists')
  // Choosing another task after the change of view makes it the latest choice. The next date of
  // the first task must not take over its plan.
  await client.click(`Complete ${NAME}`)
  await (await client.beside('Plan the routes')).click('Complete')
  // Between closing and creating there may be no open row at all, so its existence is checked
  // before its id.
  await until(() => Boolean(open() && open()!.id !== late.id), 'the next date')
  expect(open()).toMatchObject({ frequency: 'Weekly', start_time: '14:00:00' })
})

test('allows only one chosen action at a time, and asks before a task is abandoned', async () => {
  const { client, open } = await openLanding()
  await client.click('Complete Answer open calls')
  await client.click(`Abandon ${NAME}`)
  // The upload button belongs to the form of a chosen action. Its absence shows that choosing an
  // action for one task has closed the form of the other.
  expect((await client.beside('Answer open calls')).offers('Upload')).toBe(false)
  await client.click('Abandon')
  await client.see('Are you sure you want to abandon this task ?')
  await client.click('No')
  // "No" must leave the row as it was: still open, and without a second one beside it.
  expect(open()).toHaveLength(1)
})

test('offers no actions for the work of others, even while the rest is still loading', async () => {
  const { client } = await openLanding()
  await client.choose('Work of', 'Imran Sheikh')
  // The checks below run as soon as the first task of the other user is visible. The manager's own
  // task may still be on screen then, so its disappearance is checked last.
  await client.see('Check the machine rooms')
  expect(client.offers('Complete Check the machine rooms')).toBe(false)
  expect(client.offers(FAST_FORWARD)).toBe(false)
  await client.missAfterwards(NAME)
})

test('settles a month of overdue daily work in one go, and only once if the server fails in between', async () => {
  const { client, open } = await openLanding()
  const [lapsed] = open()
  await client.click(FAST_FORWARD)
  await client.fill('From', shownDate(lapsed!.start_date))
  await client.fill('To', shownDate(today()))
  // The period may not include today, so the button is missing until the last day is an earlier
  // one.
  expect(client.offers('apply')).toBe(false)
  // A short date such as 5/3/24 also covers the completion of what was typed, here to 5 March
  // 2024.
  applyUntil(dayjs().subtract(1, 'day').format('D/M/YY'))
  await client.choose(`Status of ${NAME}`, 'completed')
  client.fail('PUT', `tapi/assigned_tasks/${lapsed!.id}`)
  // Two things go wrong in the first attempt: the lapsed row cannot be closed, and the answer to
  // the insert gets lost although the rows may have been stored.
  client.loseResponse('POST', 'tapi/assigned_tasks_multiple_insert')
  await client.click(`SAVE ${NAME}`)
  await client.see(`${NAME} was not settled.`)
  await client.click(`SAVE ${NAME}`)
  await client.see('Saved Successfully!')
  expect(client.offers('Try again')).toBe(false)
  await client.click('OK')
  await until(() => open().length === 1, 'the next date')
  // Both attempts together may send one insert. A second one would store the days of the period
  // twice.
  expect(client.sent('POST', 'tapi/assigned_tasks_multiple_insert')).toHaveLength(1)
})

test('creates one next date when work that the user has twice is settled', async () => {
  const { client, open } = await openLanding()
  const [lapsed] = open()
  // JSON leaves out keys that are undefined, so the copy is sent without an id and becomes a
  // second row for the same task and day.
  await $tenant.post('assigned_tasks', { assigned__tasks: { ...lapsed, id: undefined } })
  await client.goTo('/my_items_list')
  await client.goTo('/show_list')
  await client.see(NAME)
  await client.click(FAST_FORWARD)
  // Turns the stored order into the typed one: 2024-03-05 becomes 05-03-2024.
  const day = String(lapsed!.start_date).split('-').reverse().join('-')
  await client.fill('From', day)
  await client.fill('To', day)
  await client.click('apply')
  await client.click('Select all rows')
  await client.click('Bulk update (2)')
  await client.choose('Status', 'completed')
  await client.click('UPdate')
  await client.see('2 of 2 tasks settled')
  // Two rows were closed, but they belong to one task, so a single next date is expected and not
  // one for each row.
  expect(open()).toHaveLength(1)
})

test('settles work that a colleague has handed over', async () => {
  const { client, open } = await openLanding()
  const [{ id, start_date }] = open() as [{ id: number; start_date: string }]
  // This status marks the row as handed over, so open() no longer finds it. The test therefore
  // follows the row by its id.
  await $tenant.put(`assigned_tasks/${id}`, {
    assigned__tasks: { status: 'reassigned', switch_task_flags: 1 },
  })
  await client.goTo('/my_items_list')
  await client.goTo('/show_list')
  await client.see(NAME)
  await client.click(FAST_FORWARD)
  const day = start_date.split('-').reverse().join('-')
  await client.fill('From', day)
  await client.fill('To', day)
  await client.click('apply')
  await client.choose(`Status of ${NAME}`, 'completed')
  await client.click(`SAVE ${NAME}`)
  await client.see('Saved Successfully!')
  expect(client.backend.row('assigned_tasks', { id }).status).toBe('completed')
  // Settling handed-over work must not create a next date, which would appear here as a new
  // 'assigned' row.
  expect(open()).toEqual([])
})

test('does not settle work that was closed on another device in the meantime', async () => {
  const { client, open } = await openLanding()
  const [lapsed] = open()
  const count = client.backend.rows('assigned_tasks').length
  await client.click(FAST_FORWARD)
  await client.fill('From', shownDate(lapsed!.start_date))
  await client.fill('To', yesterday())
  await client.click('apply')
  await client.choose(`Status of ${NAME}`, 'completed')
  // Closes the row after the period was applied, so the page still offers it with the chosen
  // status and has to find out while saving.
  await $tenant.put(`assigned_tasks/${lapsed!.id}`, { assigned__tasks: { status: 'abandoned' } })
  await client.click(`SAVE ${NAME}`)
  await client.see(`${NAME} was not settled. It has already been closed.`)
  // The count covers the whole table. If it is unchanged, neither rows for the missed days nor a
  // next date were added before the page noticed.
  expect(client.backend.rows('assigned_tasks')).toHaveLength(count)
})

test('says why a case task cannot be closed yet', async () => {
  const { client } = await openLanding()
  const waiting = await client.beside('Sunrise Towers, lift 3')
  await waiting.see('Other tasks of this case have to be completed first.')
  // The reason takes the place of the button, so the task cannot be closed out of turn.
  expect(waiting.offers('Complete Hand over the keys')).toBe(false)
})

test('keeps the comment of a case task until it is closed, and then removes the task from the lists', async () => {
  const { client } = await openLanding()
  const keys = client.backend.row('chcklist_tasks', { name: 'Hand over the keys' })
  // The same task can be open in several cases. Sorting the dates as text puts the earliest first,
  // and this is the row whose request is made to fail.
  const [late] = client.backend
    .rows('casebased_tasks')
    .filter(({ checklist_tasks_id, status }) => checklist_tasks_id === keys.id && status === 'assigned')
    .sort((a, b) => String(a.expected_date).localeCompare(String(b.expected_date)))
  await client.fill('Comments', 'The caretaker has them')
  client.fail('PUT', `tapi/casebased_tasks/${late!.id}`)
  await client.click('Complete Hand over the keys')
  await client.see('Hand over the keys was not closed.')
  expect(await client.valueOf('Comments')).toBe('The caretaker has them')

  await client.click('Try again')
  await until(() => !client.offers('Complete Hand over the keys'), 'the task to go')
  // Finds the row by its id, to be sure that the retry closed the one that failed and still sent
  // its comment.
  expect(client.backend.rows('casebased_tasks').find(({ id }) => id === late!.id)).toMatchObject({
    status: 'completed',
    remarks: 'The caretaker has them',
  })
})

test('does not close a case task that now belongs to someone else, and keeps its comment', async () => {
  const { client } = await openLanding()
  const late = await client.beside('City Mall, goods lift')
  await late.fill('Comments', 'The caretaker has them')
  const { id: case_instance_id } = client.backend.row('case_instance', {
    particulars: 'City Mall, goods lift',
  })
  const { id: checklist_tasks_id } = client.backend.row('chcklist_tasks', { name: 'Hand over the keys' })
  // Needs both ids, because the task alone would also match its rows in other cases.
  const { id } = client.backend.row('casebased_tasks', { case_instance_id, checklist_tasks_id })
  await $tenant.put(`casebased_tasks/${id}`, { casebased_task: { assignes: [1] } })
  await late.click('Complete Hand over the keys')
  await client.see('it is now with someone else. Your comment: The caretaker has them')
  expect(await late.valueOf('Comments')).toBe('The caretaker has them')
  // Once the task turns out to be with someone else, this address must not be called at all.
  expect(client.sent('GET', 'tapi/updated_by_casebasedtask')).toEqual([])
})

test('reports what was done elsewhere before saving anything, and shows it when the user returns', async () => {
  const { client, open } = await openLanding()
  const address = `assigned_tasks/${open()[0]!.id}`
  const onThePhone = (status: string) => $tenant.put(address, { assigned__tasks: { status } })
  await client.click(`Complete ${NAME}`)
  await client.fill('Comments', 'Swept')
  await onThePhone('completed')
  await client.click('Complete')
  await client.see(`${NAME} was not closed. It has already been closed.`)
  // The one request counted here is the one that onThePhone sent. The page itself must not have
  // sent any.
  expect(client.sent('PUT', `tapi/${address}`)).toHaveLength(1)
  await until(() => !client.offers(`Complete ${NAME}`), 'the lists')

  await client.click('Complete Answer open calls')
  const card = () => client.beside('Answer open calls')
  await (await card()).fill('Comments', 'Two are waiting')
  // Opens the row again from outside, so that a reload has something new to show. The comment on
  // the other card has to survive that reload.
  await onThePhone('assigned')
  comeBack({ after: 60 })
  await until(() => client.offers(`Complete ${NAME}`), 'the task')
  expect(await (await card()).valueOf('Comments')).toBe('Two are waiting')
})

test('reloads only the open view when the user returns after a minute', async () => {
  const { client } = await openLanding()
  const reads = (address: string) => client.sent('GET', `tapi/${address}`).length
  const ofCalendar = () => reads(`tasks_assigned/${session.text('USER_ID')}/show/noDate`)
  await client.click('Calendar')
  // This address is read for the calendar, so the first read tells that the calendar has loaded.
  await until(() => reads('gettickets/getAllTickets') === 1, 'the calendar')
  const ofLists = reads('gettickets/getAssignedTickets')
  // Half a minute is too short for a reload. The wait gives an unwanted request time to show up
  // before the count is checked.
  comeBack({ after: 30 })
  await settle()
  expect(ofCalendar()).toBe(1)

  comeBack({ after: 60 })
  await until(() => reads('gettickets/getAllTickets') === 2, 'the reloaded calendar')
  expect(ofCalendar()).toBe(2)
  // The lists were opened earlier but are hidden now, so their count must stay where it was before
  // the return.
  expect(reads('gettickets/getAssignedTickets')).toBe(ofLists)
})

// After 60 seconds the lists are reloaded and the task is gone; after 30 they still show it. The
// open form must refuse to save in both cases, so it cannot rely on the lists.
test.each([
  ['as the reloaded lists show', 60, false],
  ['although the lists do not show it yet', 30, true],
])('saves no answers for work that was closed elsewhere in the meantime, %s', async (_, after, isListed) => {
  const client = await openClient('/show_list', { as: 'technician', width: 1440 })
  await client.click('Complete Check the machine rooms')
  await client.click('Complete')
  await client.fill('Temperature', '21')
  await client.choose('Noise', 'None')
  const task = client.backend.row('chcklist_tasks', { name: 'Check the machine rooms' })
  const rows = () =>
    client.backend.rows('assigned_tasks').filter(({ checklist_tasks_id }) => checklist_tasks_id === task.id)
  const { id } = rows().find(({ status }) => status === 'assigned')!
  const count = rows().length
  await $tenant.put(`assigned_tasks/${id}`, { assigned__tasks: { status: 'abandoned' } })
  comeBack({ after })
  await until(() => client.offers('Complete Check the machine rooms') === isListed, 'the lists')
  await client.click('Save')
  await client.see('Check the machine rooms was not closed. It has already been closed.')
  expect(client.backend.row('assigned_tasks', { id }).status).toBe('abandoned')
  // No added row means that no next date was created for the refused save.
  expect(rows()).toHaveLength(count)
})

test('does not abandon work that was completed elsewhere while the question was open', async () => {
  const { client, open } = await openLanding()
  const { id } = open()[0]!
  await client.click(`Abandon ${NAME}`)
  await client.click('Abandon')
  await client.see('Are you sure you want to abandon this task ?')
  await $tenant.put(`assigned_tasks/${id}`, { assigned__tasks: { status: 'completed' } })
  // Too short an absence for a reload, so the answer "Yes" is given while the lists still show the
  // old status.
  comeBack({ after: 30 })
  await client.click('Yes')
  await client.see(`${NAME} was not closed. It has already been closed.`)
  expect(client.backend.row('assigned_tasks', { id }).status).toBe('completed')
})

test('starts a handover in the field for departments, but not on touch screens', async () => {
  const { client } = await openLanding()
  // Gives undefined if the focus is not inside an input field, which is the expected result on
  // touch screens.
  const focused = () => document.activeElement!.closest('.v-input')?.textContent
  await client.click(`Reassign ${NAME}`)
  await expect.poll(focused).toContain('Department')
  await client.click('Cancel')

  usePhone()
  await client.click(`Reassign ${NAME}`)
  // Waits until the form is open. Before that, no field could have the focus and the check would
  // prove nothing.
  await client.see('Assign to')
  expect(focused()).toBeUndefined()
})

test('asks before recurring work that gets no next date is handed over', async () => {
  const client = await openClient('/show_list_tabs', { as: 'manager', width: 1440 })
  await client.click(`Reassign ${NAME}`)
  await client.choose('Department', 'Service')
  await client.choose('Assign to', 'Imran Sheikh')
  await client.click('submit')
  await client.see('No next date will be created, so you will not get this task again.')
  // Nothing may be sent while the question is open; the handover starts only with "Yes".
  expect(client.sent('POST', 'tapi/reassigned_tasks')).toEqual([])
  await client.click('Yes')
  await client.see(`${NAME} was handed over to Imran Sheikh.`)
})

test('lets heads hand over the work of someone who is ill, who then gets the next date', async () => {
  const { client } = await openLanding()
  const { backend } = client
  const { id: imran } = backend.row('users', { name: 'Imran Sheikh' })
  const me = session.number('USER_ID')
  const task = backend.row('chcklist_tasks', { name: 'Check the machine rooms' })
  const rows = () =>
    backend.rows('assigned_tasks').filter(({ checklist_tasks_id }) => checklist_tasks_id === task.id)
  const before = rows().length
  // Picks the row by user as well, since others may have open rows for the same task.
  const { id } = rows().find(({ users_id, status }) => users_id === imran && status === 'assigned')!
  await client.choose('Work of', 'Imran Sheikh')
  await client.click('Reassign Check the machine rooms')
  // The head may hand over this work but not complete it in the name of the person who is ill.
  expect(client.offers('Complete Check the machine rooms')).toBe(false)
  expect(client.reads('Transfer The Task')).toBe(false)
  await client.choose('Department', 'Service')
  await client.choose('Assign to', 'Vikram Nair')
  await client.click('submit')
  await client.see('Check the machine rooms was handed over to Vikram Nair. The next date of Imran Sheikh is')
  // The handed-over row moves to the head who acted, not to Vikram Nair, and is marked as
  // reassigned.
  expect(backend.row('assigned_tasks', { id })).toMatchObject({ users_id: me, status: 'reassigned' })
  // Exactly one row is added: the next date, which belongs to Imran Sheikh but names the head as
  // its creator.
  expect(rows()).toHaveLength(before + 1)
  expect(rows().at(-1)).toMatchObject({ users_id: imran, created_by: me, status: 'assigned' })
})

test('does not hand over work that was closed elsewhere, and removes it from the lists', async () => {
  const { client, open } = await openLanding()
  const address = `assigned_tasks/${open()[0]!.id}`
  await client.click(`Reassign ${NAME}`)
  await client.choose('Department', 'Service')
  await client.choose('Assign to', 'Imran Sheikh')
  await $tenant.put(address, { assigned__tasks: { status: 'completed' } })
  await client.click('submit')
  await client.see(`${NAME} was not handed over. It has already been closed.`)
  await until(() => !client.offers('submit') && !client.offers(`Reassign ${NAME}`), 'the lists')
  // Counts only the request sent above on behalf of the other device, so the page stopped before
  // changing the row.
  expect(client.sent('PUT', `tapi/${address}`)).toHaveLength(1)
})
