/*
 * Checks the reports that a manager draws on the work of others: ratings, lists with planned work,
 * and scores of closed work. `open` builds a backend with a fixed clock and a daily task, `work`
 * stores occurrences of it, and `ask` sends a report request for the people named. The expected
 * figures follow from the few rows that each test stores.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

/** A Wednesday morning. */
const now = () => new Date(2026, 2, 4, 9)

/** Creates a daily task for Imran and Gopal. `work` adds occurrences of it. */
async function open() {
  const backend = createBackend({ now })
  const user = (name: string) =>
    backend.rows('users').find((row) => String(row.name).startsWith(name))?.id as number
  const checklist = backend.insert('chcklistmasters', { name: 'Yard', templatename: 'process' })
  const task = backend.insert('chcklist_tasks', {
    checklist_id: checklist.id,
    name: 'Sweep the yard',
    assignes: [user('Imran'), user('Gopal')],
    frequency: 'Daily',
    occurance: 'Once',
    end_time: ['18:00'],
  })
  const work = (name: string, start_date: string, fields: object = {}) =>
    backend.insert('assigned_tasks', {
      checklist_tasks_id: task.id,
      users_id: user(name),
      status: 'assigned',
      start_date,
      end_time: '18:00:00',
      ...fields,
    })
  const vikram = await signIn('Manager', 'acme', backend)
  const ask = async (address: string, names: string[], period: string) => {
    // With no names this is an empty text, so the request names nobody, and the report is expected
    // to be empty.
    const people = names.map((name) => `user_id[]=${user(name)}`).join('&')
    return (await vikram('GET', `/tapi/${address}?${people}&${period}`)).body
  }
  return { checklist, work, vikram, ask }
}

const done = { status: 'completed', slab_flag: false, without_slab: 100 }
const late = { ...done, delayed: true, without_slab: 0 }

test('rates people by the work that they should have done so far', async () => {
  const { work, ask } = await open()
  work('Gopal', '2025-01-06', done)
  work('Gopal', '2025-01-07', late)
  // Still open long after its end time by the fixed clock, so it counts as delayed as well as yet
  // to complete.
  work('Gopal', '2025-01-08')
  work('Gopal', '2025-02-03', { status: "couldn't completed" })
  // `status=Status` must not narrow the list, as all four rows are expected in the total.
  const period = 'start_dt=2025-01-01&end_dt=2025-02-28&status=Status'
  const rows = (await ask('assigned_tasks_employee_performance_report/filter', ['Gopal'], period)).data
  expect(rows).toMatchObject([
    {
      assignedto: 'Gopal Verma',
      department_name: 'Service',
      total_task_assigned: 4,
      taskscompleted: 2,
      yettocomplete: 1,
      ontime: 1,
      task_delayed: 2,
      cantcompleted: 1,
      completed_percentage: 50,
      discipline_percentage: 50,
      compliance_percentage: 25,
    },
  ])
  // January has one row on time out of three, so 33.33, and scores of 100 and 0, so 50. February
  // has only work that could not be completed: 0 of 1 on time, and no score.
  expect((await ask('assigned_tasks_employee_performance_report', ['Gopal'], period)).data).toMatchObject([
    { mnth: 'January 2025', name: 'Gopal Verma', score: 50, compliance_percentage: 33.33 },
    { mnth: 'February 2025', score: null, compliance_percentage: 0 },
  ])
  expect((await ask('assigned_tasks_Delayed_count', ['Gopal'], period)).data).toEqual([2])
})

test('reports the work of people below the user, including what their plans will bring', async () => {
  const { checklist, work, ask } = await open()
  work('Imran', '2026-03-04')
  work('Imran', '2026-03-06')
  work('Meera', '2026-03-04')
  const report = async (people: string[], more = '') => {
    const period = `start_dt=2026-03-04&end_dt=2026-03-06&chck_id[]=${checklist.id}${more}`
    const body = await ask('assigned_tasks_get_all_report/filter', people, period)
    const shown = (rows: unknown) =>
      (rows as Row[]).map(({ user_name, start_date }) => `${String(user_name)} ${String(start_date)}`)
    return [shown(body.data), shown(body.virtual_assigned_tasks)]
  }
  // The daily plan covers all three days, but the 4th and 6th are already stored, so only the 5th
  // is added as planned work.
  expect(await report(['Imran', 'Asha'])).toEqual([
    ['Imran Sheikh 2026-03-04', 'Imran Sheikh 2026-03-06'],
    ['Imran Sheikh 2026-03-05'],
  ])
  // Planned work must obey the status filter too, or the 5th would still appear.
  expect(await report(['Imran'], '&status[]=completed')).toEqual([[], []])
  expect(await report([])).toEqual([[], []])
})

test('scores work in the period in which it was closed', async () => {
  const { work, vikram } = await open()
  // Starts in January and is closed in February, so the two requests below show which of the dates
  // counts.
  work('Imran', '2025-01-31', { ...done, completion_date: '2025-02-01 08:00:00' })
  const closedIn = async (period: string) =>
    (await vikram('GET', `/tapi/assigned_tasks_completed_filter?${period}&entity_id=1`)).body.data
  expect(await closedIn('start_date=2025-01-01&end_date=2025-01-31')).toEqual([])
  // An end date without a time takes in the whole day, here work closed at 08:00.
  expect(await closedIn('start_date=2025-02-01&end_date=2025-02-01')).toMatchObject([
    { task_name: 'Sweep the yard', user_name: 'Imran Sheikh', without_slab: 100 },
  ])
})
