/*
 * Drives the calls for cases and their tasks over a back end that `open` creates anew for each
 * test, with the clock held at one moment. The tests act through signed-in users, because the
 * answers depend on who asks: a manager runs a case from start to inactivation, and a technician
 * reports progress. The last test writes its tasks straight into the tables, then lets both users
 * change them. Later steps rely on the rows that earlier ones left behind, so the order within a
 * test matters.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

/** A Wednesday morning. */
const now = () => new Date(2026, 2, 4, 9)

async function open(role = 'Manager') {
  const backend = createBackend({ now })
  const call = await signIn(role, 'acme', backend)
  const checklist = backend.row('chcklistmasters', { templatename: 'case' }).id
  const read = async (address: string) => (await call('GET', `/tapi/${address}`)).body.data as Row[]
  const cases = () => read(`case_instance/${checklist}/instance?active=true&entity_id=1`)
  return { backend, call, checklist, read, cases }
}

test('starts a case, counts its tasks, and inactivates them together with the case', async () => {
  const { backend, call, checklist, read, cases } = await open()
  const instance = { checklist_id: checklist, checklist_case_id: checklist, particulars: 'Pier 4' }
  const { id } = (await call('POST', '/tapi/case_instance', { instance })).body.data as Row
  const task = (expected_date: string) => ({
    assignes: [4],
    checklist_tasks_id: 15,
    case_instance_id: id,
    checklist_case_id: checklist,
    expected_date,
  })
  // The later day comes first, so the expected completion date of 2026-03-09 below must be the
  // latest of the tasks, not that of the task sent last.
  const many = { casebased_task: [task('2026-03-09'), task('2026-03-07')] }
  const created = (await call('POST', '/tapi/casebased_tasks_multiple_insert', many)).body.data as Row[]
  await call('PUT', `/tapi/casebased_tasks/${created[0]!.id}`, { casebased_task: { status: 'completed' } })
  expect((await cases()).at(-1)).toMatchObject({
    id,
    status: 'Just Added',
    owner: 'Vikram Nair',
    completed_by: null,
    total_record: 2,
    comp_record: 1,
    expected_completion_date: '2026-03-09',
  })

  // The reminder has to exist before the case is inactivated, since inactivating closes only the
  // active reminders it finds at that moment.
  await call('POST', '/tapi/esclationtriggerbulk', { trigger: [{ task_id: 15, case_instance_id: id }] })
  await call('PUT', `/tapi/case_instance/${id}/inactivate`, {})
  expect((await cases()).map((row) => row.id)).not.toContain(id)
  // Checks the second task because it is still assigned. The first is completed, and inactivating
  // a case leaves completed tasks as they are.
  expect(await read(`casebased_tasks/${checklist}/checklist_id?active=true`)).not.toContainEqual(
    expect.objectContaining({ id: created[1]!.id }),
  )
  expect(backend.rows('esclationtrigger').at(-1)).toMatchObject({ active: false, closed: true })
})

test('lets those who work on a case change its progress, and nothing else', async () => {
  const { call, cases } = await open('Technician')
  const [{ id, particulars, start_date }] = (await cases()) as [Row]
  // Sends the particulars and start date along unchanged, unless `fields` overrides them. The call
  // compares values with the stored row, so repeating them does not count as a change beyond
  // progress.
  const change = async (fields: object) =>
    (await call('PATCH', `/tapi/case_instance/${id}`, { instance: { particulars, start_date, ...fields } }))
      .status
  expect(await change({ status: 'Completed', completion_date: '2026-03-04', entity: '1' })).toBe(200)
  expect(await change({ particulars: 'Something else' })).toBe(403)
  expect((await cases())[0]).toMatchObject({ status: 'Completed', completed_by: 'Imran Sheikh' })
  // The case is completed by now, so the exception for one's own new cases cannot apply.
  expect((await call('PUT', `/tapi/case_instance/${id}/inactivate`, {})).status).toBe(403)
  await change({ status: 'In Progress', completion_date: null })
  expect((await cases())[0]).toMatchObject({ status: 'In Progress', completion_date: null })
})

test('lets assignees and the managers above them close tasks of a case, and everyone involved postpone them', async () => {
  const { backend } = await open()
  const imran = await signIn('Technician', 'acme', backend)
  const task = (name: string) => {
    const assignes = backend.rows('users').filter((user) => String(user.name).startsWith(name))
    const instance = backend.rows('case_instance')[0]!.id
    return backend.insert('casebased_tasks', {
      case_instance_id: instance,
      assignes: assignes.map(({ id }) => id),
      status: 'assigned',
    }).id
  }
  const change = async (call: typeof imran, id: unknown, casebased_task: object) =>
    (await call('PUT', `/tapi/casebased_tasks/${id}`, { casebased_task })).status
  // A form answer is one of the closing fields, which only assignees and people above them may
  // change.
  const answer = (call: typeof imran, id: unknown) => change(call, id, { completed_form_data: [{}] })
  const [own, others] = [task('Imran'), task('Rajesh')]
  const vikram = await signIn('Manager', 'acme', backend)
  expect([await answer(imran, own), await answer(vikram, own), await answer(vikram, others)]).toEqual([
    200, 200, 403,
  ])
  const later = { expected_date: '2026-03-09', expected_time: '12:00:00' }
  expect(await change(imran, others, later)).toBe(200)
  // One field besides the date and time is enough to lose the exception for postponing, so
  // ordinary rights decide.
  expect(await change(imran, others, { ...later, assignes: [] })).toBe(403)
})
