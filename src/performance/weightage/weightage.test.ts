/*
 * Tests the weightage helpers first with plain values, then drives the `/set_weightage` page
 * through a simulated client. Most page tests start from `prepare`, which gives one employee two
 * KPIs of 50 % each in a separate department. The test acts as the user through `client`, and as
 * somebody else by writing with `$tenant` or straight into the backend. In the tests that use
 * `$tenant`, the client is opened first. Most of them end by comparing what the backend stores
 * with what should have been saved, since a success message alone would not show duplicate or
 * forgotten records.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withoutEmptyLists } from '../../../test/other-forms'
import { $tenant } from '@/frame/requests/http'
import { dayBefore } from '@/kit/values/dates'
import {
  notWhole,
  room,
  weightageRule,
  weightageTotal,
  withoutReplaced,
  type Weightage,
  type WeightageLine,
} from './weightage'

test('adds up weightages without rounding errors, and checks their limits', () => {
  // The sum is built in units of 1/10000 and rounded before it is divided again, so the result is
  // exactly 100. Text such as '33.3' is converted, and the empty field counts as 0.
  expect(
    weightageTotal([{ weightage: 33.3 }, { weightage: '33.3' }, { weightage: 33.4 }, { weightage: '' }]),
  ).toBe(100)
  // The current value is part of the total, so it is given back: 100 - 80 + 30 = 50. Without a
  // current value only the rest is left, 100 - 60 = 40, and a total of null counts as 0.
  expect([room(80, 30), room(60), room(null), room('100')]).toEqual([50, 40, 100, 0])
  // A refused value yields a message instead of false, hence the comparison with true. The limit
  // itself is allowed. The empty text needs its own check in the rule because `Number('')` is 0,
  // while 'x' becomes NaN and fails both comparisons.
  expect([0, 40, 41, -1, '', 'x'].map(weightageRule(40)).map((rule) => rule === true)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ])
  expect(['2024-03-01', '2025-01-01'].map(dayBefore)).toEqual(['2024-02-29', '2024-12-31'])
})

// In the first two cases only the second row has no end date, so it wins even if it begins earlier
// than the row it replaced. In the last two cases both rows have an end date and the later start
// decides. If the starts are equal, the ids are compared as numbers; as text, '10' would sort
// before '9' and the wrong row would remain.
test.each([
  ['begins later', [1, '2026-01-01', '2026-03-31'], [2, '2026-04-01', null]],
  ['begins earlier', [1, '2026-05-01', '2026-03-31'], [2, '2026-04-01', null]],
  ['was assigned again', [1, '2026-01-01', '2026-03-31'], [2, '2026-04-01', '2026-06-30']],
  ['has the same date', [9, '2026-01-01', '2025-12-31'], [10, '2026-01-01', '2026-06-30']],
])('ignores a weightage whose replacement %s', (_, ...dates) => {
  const rows = dates.map(([id, effective_from, effective_to]) => ({ id, effective_from, effective_to }))
  // The rows have no employee or KPI, so they share one key and are treated as versions of the
  // same weightage.
  const [, current] = rows as Weightage[]
  expect(withoutReplaced(rows as Weightage[])).toEqual([current])
  // The order in which the server lists the rows must not influence which one is kept.
  expect(withoutReplaced(rows.toReversed() as Weightage[])).toEqual([current])
})

/** Adds an employee in a separate department, with two KPIs that have a weightage of 50 % each. */
function prepare({ active = true, withProposals = true } = {}) {
  // `active` affects only the weightages. The KPIs stay assigned either way, so `active: false`
  // describes an employee who has KPIs but no weightage that counts.
  const backend = createBackend({ withProposals })
  const { id: department_id } = backend.insert('department', { name: 'Stores', entity_id: 1 })
  const { id: employee_id } = backend.insert('employee', {
    name: 'Uma',
    department_id,
    empno: 'U1',
    entity_id: 1,
  })
  const pairs = [1, 2].map((kpi_id) => ({ kpi_id, employee_id, department_id, entity_id: 1 }))
  for (const pair of pairs)
    backend.insert('employee_kpis', { ...pair, checked: true, effective_from: '2020-01-01' })
  // Both weightages are inserted here, though only the first is returned. Several tests reach the
  // second one as `first.id + 1`, so nothing may be inserted between the two.
  const [first] = pairs.map((pair) =>
    backend.insert('set_weightages', { ...pair, weightage: 50, effective_from: '2020-01-01', active }),
  )
  return {
    backend,
    first: first!,
    // This is a function so that each call reads the present state of the backend. Records of
    // other employees are left out, which matters where a test counts rows.
    rows: () => backend.rows('set_weightages').filter((row) => row.employee_id === employee_id),
  }
}

test('names the employees whose weightages do not add up to 100 %', () => {
  const line = (emp_full_name: string, remaining_weightage: number, weightage: unknown) =>
    ({ emp_full_name, remaining_weightage, weightage }) as WeightageLine
  // The other KPIs hold 100 minus the remaining weightage. The first line gives 60 + 30 = 90, the
  // second 66.6 + 33.4 = 100 and is therefore not named, and the empty third gives 0 + 0 = 0.
  const lines = [line('Vikram Nair', 40, '30'), line('Meera Iyer', 33.4, 33.4), line('Uma Rao', 100, '')]
  expect(notWhole(lines)).toEqual(['Vikram Nair (90 %)', 'Uma Rao (0 %)'])
})

it('saves new weightages completely, even if it takes several attempts', async () => {
  const { backend, first, rows } = prepare()
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.click('Set weightage')
  await client.click('Uma')
  // Only one value changes at first, so the total is 70 + 50 = 120 and the page refuses to save.
  // The 30 entered below brings it to 100.
  await client.fill('Weightage of KPI-1 - Visits on time', '70')
  await client.click('Save')
  await client.see('Total Weightage must be equal to 100')
  await client.click('ok')
  await client.fill('Weightage of KPI-2 - Breakdowns', '30')
  // The lines stay when the employee is unselected, and are still reloaded after the save.
  await client.click('Uma')

  // This request would end the old record of KPI-1. It fails in the first attempt, which leaves
  // the save half done, and the next Save has to complete it.
  client.fail('PUT', `tapi/set_weightages/${first.id}`)
  await client.click('Save')
  await (await client.beside('Set Effective From')).click('Save')
  await client.see('Not saved: KPI-1 - Visits on time')
  await client.click('Save')
  await client.see('Weightage saved successfully')

  // The end date depends on the date that the dialog offers, so only its presence is compared.
  const stored = rows().map(({ kpi_id, weightage, effective_to }) => [
    kpi_id,
    weightage,
    Boolean(effective_to),
  ])
  // Exactly four rows may exist: two that ended and two new ones. A retry that created a new
  // record again would add a fifth.
  expect(stored).toEqual([
    [1, 50, true],
    [2, 50, true],
    [1, 70, false],
    [2, 30, false],
  ])

  // A second save without leaving the page must end the records that the first one created. If the
  // page still held the ids of the old records, the rows just created would stay open next to the
  // newest ones, and more than two would have no end date.
  await client.click('Continue')
  await client.fill('Weightage of KPI-1 - Visits on time', '70')
  await client.click('Save')
  await (await client.beside('Set Effective From')).click('Save')
  await client.see('Weightage saved successfully')
  expect(rows().filter(({ effective_to }) => !effective_to)).toHaveLength(2)
})

it('goes to the next weightage with Enter, and does not save after the last one', async () => {
  const client = await openClient('/set_weightage', { backend: prepare().backend })
  await client.choose('Department', 'Stores')
  await client.click('Set weightage')
  await client.click('Uma')
  // `querySelectorAll` does not wait, so the lines must have been loaded before the fields are
  // collected.
  await client.see('Total Weightage 100')
  const fields = [...document.querySelectorAll<HTMLInputElement>('[aria-label^="Weightage of"]')]
  // The values are the expected positions after Enter: from field 0 to field 1, and from field 1,
  // the last, to itself. The event must be cancelable, or `defaultPrevented` would stay false even
  // if the page handled the key.
  for (const [index, next] of [1, 1].entries()) {
    const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
    fields[index]!.focus()
    fields[index]!.dispatchEvent(enter)
    expect([document.activeElement, enter.defaultPrevented]).toEqual([fields[next], true])
  }
})

it.each([null, 404] as const)('saves first weightages if the server answers %s for "none"', async (none) => {
  const { backend, rows } = prepare({ active: false })
  // The backend holds only inactive weightages here, so the request for active ones finds nothing.
  // The wrapper then answers with null or 404 in place of an empty list, and the page has to treat
  // both as "none".
  const client = await openClient('/set_weightage', { backend: withoutEmptyLists(backend, none) })
  await client.choose('Department', 'Stores')
  await client.click('Set weightage')
  await client.click('Uma')
  await client.click('Select All (Use checkbox)')
  await client.fill('Weightage of KPI-1 - Visits on time', '70')
  await client.fill('Weightage of KPI-2 - Breakdowns', '30')
  await client.click('Save')
  await (await client.beside('Set Effective From')).click('Save')
  await client.see('Weightage saved successfully')
  // The two inactive records of 50 % are still stored, so only active ones are compared.
  expect(rows().filter(({ active }) => active)).toMatchObject([{ weightage: 70 }, { weightage: 30 }])
})

it('includes weightages that others have changed in the meantime, so that the total stays 100', async () => {
  const { backend, first, rows } = prepare()
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.click('Set weightage')
  await client.click('Uma')
  await client.fill('Weightage of KPI-1 - Visits on time', '70')
  await client.fill('Weightage of KPI-2 - Breakdowns', '30')
  // The id is dropped so that the inserted copy gets its own. The other user's change ends the
  // first record on the day before the new one of 40 % begins, just as the page itself would do
  // it.
  const { id: _, ...weight } = first
  const ending = { effective_to: '2020-12-31' }
  await $tenant.put(`set_weightages/${first.id}`, { set_weightage: ending })
  const other = backend.insert('set_weightages', { ...weight, weightage: 40, effective_from: '2021-01-01' })
  await client.click('Save')
  await (await client.beside('Set Effective From')).click('Save')
  // The page still refers to the record that has ended. Saving on that basis would leave the other
  // user's 40 % open, and the total would be 40 + 70 + 30 = 140.
  await client.see('Someone else has changed these weightages')
  await client.click('ok')
  await client.click('Save')
  await (await client.beside('Set Effective From')).click('Save')
  await client.see('Weightage saved successfully')
  const counting = rows().filter(({ effective_to }) => !effective_to)
  expect(counting.map(({ weightage }) => weightage)).toEqual([70, 30])
  // The record added by the other user must be the one that was replaced, not the one that had
  // already ended.
  expect(rows().find(({ id }) => id === other.id)).toMatchObject({ replaced: true })
})

it('updates weightages in place, and names those that could not be saved', async () => {
  const { backend, first, rows } = prepare()
  const client = await openClient('/set_weightage', { backend })
  await client.see('Kindly select an Employee to view Weightage')
  await client.choose('Department', 'Stores')
  await client.choose('Employee', 'Uma')
  await client.fill('Weightage of KPI-1 - Visits on time', '60')
  await client.fill('Weightage of KPI-2 - Breakdowns', '40')
  // Only KPI-1 fails in the first attempt, while KPI-2 is saved.
  client.fail('PUT', `tapi/set_weightages/${first.id}`)
  await client.click('Save')
  await client.see('Not saved: KPI-1 - Visits on time')
  await client.click('Save')
  await client.see('Saved Successfully')
  // On the page itself, unlike in the dialog, saving changes the existing records, so there are
  // still two rows.
  expect(rows().map(({ weightage }) => weightage)).toEqual([60, 40])
  // The second attempt sends only what is still unsaved, so KPI-2 is requested once in total.
  expect(client.sent('PUT', `tapi/set_weightages/${Number(first.id) + 1}`)).toHaveLength(1)
})

it('saves weightages even if the server still lists those that were replaced', async () => {
  const { backend, first } = prepare()
  // The extra row is a copy of the first and hence also active, but it has an end date. If it
  // counted, the total would be 20 + 50 + 50 = 120 and saving would be refused.
  backend.insert('set_weightages', { ...first, id: undefined, weightage: 20, effective_to: '2019-12-31' })
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.choose('Employee', 'Uma')
  await client.see('Total Weightage: 100%')
  await client.click('Save')
  await client.see('Saved Successfully')

  await client.click('Set weightage')
  await client.see('Total Weightage 100')
  await client.click('Employee: Single Select')
  await client.click('KPI-1 - Visits on time')
  // With a single KPI selected the total covers that KPI's lines, so it must be 50 and not 70.
  await client.see('Total Weightage 50')
})

it('saves the latest value of weightages that were not edited, if the total is 100', async () => {
  const { backend, first, rows } = prepare()
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.choose('Employee', 'Uma')
  await client.see('Total Weightage: 100%')
  // Writes past the page, as another user would, so that the values on the page become outdated.
  const weigh = (id: unknown, weightage: number) =>
    $tenant.put(`set_weightages/${id}`, { set_weightage: { weightage } })
  // Nothing was edited, so the page adopts the stored values. After this change they add up to 60
  // + 50 = 110 and cannot be saved; after the next one they are 60 + 40 = 100.
  await weigh(first.id, 60)
  await client.click('Save')
  await client.see('Someone else has changed these weightages')
  await weigh(Number(first.id) + 1, 40)
  await client.click('Save')
  await client.see('Saved Successfully')
  expect(rows().map(({ weightage }) => weightage)).toEqual([60, 40])
})

it('checks again how much weightage is left for a KPI once the date is confirmed', async () => {
  const { backend, first, rows } = prepare()
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.click('Set weightage')
  await client.click('Single Select')
  await client.click('KPI-1 - Visits on time')
  await client.see('Employee No')
  await client.click('Save')
  // The other KPI grows while the dialog is waiting for a date, after the first check has passed.
  // The total is now 50 + 60 = 110, which leaves 110 - 50 = 60 for the others and 40 for this KPI,
  // so its 50 no longer fits.
  await $tenant.put(`set_weightages/${Number(first.id) + 1}`, { set_weightage: { weightage: 60 } })
  await (await client.beside('Set Effective From')).click('Save')
  await client.see('Someone else has changed these weightages')
  await client.click('ok')
  await client.click('Save')
  await client.see('Value must be lesser than or equal to 40')
  expect(rows()).toHaveLength(2)
})

it('limits an existing weightage by the total that is saved with it', async () => {
  const { backend } = prepare()
  // The original function has to be taken out before it is overwritten, or the replacement would
  // call itself endlessly.
  const { handle } = backend
  backend.handle = async (request) => {
    const answer = await handle(request)
    if (!request.url.includes('employee_kpi/employee_weightage')) return answer
    // Without a total, `room` would allow 100 - 0 + 50 = 150. The expected limit of 50 must
    // therefore come from the other saved weightage. The pattern matches whole numbers, so the
    // weightages used here should add up to one.
    return {
      ...answer,
      body: String(answer.body).replace(/"total_weightage":\d+/g, '"total_weightage":null'),
    }
  }
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.click('Set weightage')
  await client.click('Single Select')
  await client.click('KPI-1 - Visits on time')
  await client.fill('Weightage of Uma', '60')
  await client.see('Value must be lesser than or equal to 50')
})

it('asks before a new selection discards entries, but ignores those on the page behind', async () => {
  const { backend, first } = prepare()
  const { department_id } = first
  const other = backend.insert('employee', { name: 'Ravi', department_id, entity_id: 1 })
  backend.insert('employee_kpis', { ...first, id: undefined, employee_id: other.id, checked: true })
  // The weightages are loaded after the KPIs. Until then nothing can be ticked, because it would be lost.
  const { handle } = backend
  backend.handle = async (request) => {
    // The slash matters: it delays the list under `set_weightage/`, but not requests to
    // `set_weightages`.
    if (request.url.includes('set_weightage/')) await new Promise((answer) => setTimeout(answer, 100))
    return handle(request)
  }
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.choose('Employee', 'Uma')
  await client.fill('Weightage of KPI-1 - Visits on time', '60')
  await client.click('Set weightage')
  // Entries on the page behind the dialog are kept, so there is no question.
  await client.click('Ravi')
  await client.click('KPI-1 - Visits on time')
  await client.fill('Weightage of KPI-1 - Visits on time', '100')
  // Now the dialog itself holds an entry, so changing the employee raises the question. "Stay"
  // must keep both the selection and the 100.
  await client.click('Uma')
  await client.click('Stay')
  expect(await client.valueOf('Weightage of KPI-1 - Visits on time')).toBe('100')
  await client.click('Employee: Single Select')
  await client.click('Stay')
  await client.click('Employee: Single Select')
  await client.click('Leave')
  await client.see('Kindly select a KPI to proceed')
  // The entry was discarded with "Leave", so this selection must go through without another
  // question.
  await client.click('KPI-1 - Visits on time')
  await client.see('Employee No')
})

it('keeps the weightage of an employee who has moved from another department', async () => {
  const { backend, first, rows } = prepare()
  const { id: department_id } = backend.insert('department', { name: 'Dispatch', entity_id: 1 })
  const client = await openClient('/set_weightage', { backend })
  // Only the assigned KPIs move. The weightages still carry the old department, so the page finds
  // them only if it searches in all departments.
  for (const { id, employee_id } of backend.rows('employee_kpis'))
    if (employee_id === first.employee_id)
      await $tenant.put(`employee_kpis/${id}`, { employee_kpi: { department_id } })
  await client.choose('Department', 'Dispatch')
  await client.click('Set weightage')
  await client.click('Single Select')
  await client.click('KPI-1 - Visits on time')
  await client.see('Employee No')
  expect(await client.valueOf('Weightage of Uma')).toBe('50')
  await client.click('Save')
  await (await client.beside('Set Effective From')).click('Save')
  await client.see('Weightage saved successfully')
  const counting = rows().filter(({ kpi_id, effective_to }) => kpi_id === 1 && !effective_to)
  // One open record must remain, now in the new department. Had the old one been overlooked, it
  // would still be open beside it.
  expect(counting).toMatchObject([{ weightage: 50, department_id }])
})

it('saves the weightages of a KPI only for employees of the selected sub-department', async () => {
  const { backend, first, rows } = prepare()
  const { department_id, kpi_id } = first
  const place = { department_id, entity_id: 1 }
  const { id: subdepartment_id } = backend.insert('subdepartment', { ...place, name: 'Racks' })
  const { id: employee_id } = backend.insert('employee', { ...place, name: 'Ravi' })
  const effective_from = '2020-01-01'
  const pair = { ...place, subdepartment_id, employee_id, kpi_id, effective_from }
  backend.insert('employee_kpis', { ...pair, checked: true })
  backend.insert('set_weightages', { ...pair, weightage: 50 })
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.choose('Sub Department', 'Racks')
  await client.click('Set weightage')
  await client.click('Single Select')
  await client.click('KPI-1 - Visits on time')
  await client.fill('Weightage of Ravi', '60')
  await client.click('Save')
  await (await client.beside('Set Effective From')).click('Save')
  await client.see('Weightage saved successfully')
  // Both employees have this KPI, but only one belongs to the sub-department. A second request
  // would mean that the other employee's weightage was replaced as well, and `rows` would then
  // contain a third record.
  expect(client.sent('POST', 'tapi/set_weightages')).toHaveLength(1)
  expect(rows()).toHaveLength(2)
})

it('does not activate the weightage of a KPI that the employee has lost, but shows an active one', async () => {
  const { backend, first, rows } = prepare()
  const ended = { ...first, id: undefined, weightage: 20, active: false, effective_to: '2020-12-31' }
  backend.insert('set_weightages', ended)
  const client = await openClient('/set_weightage', { backend })
  // The KPIs were inserted in order, so the first match is KPI-1, the same KPI as in the ended
  // weightage.
  const lost = backend.rows('employee_kpis').find((row) => row.employee_id === first.employee_id)!
  await $tenant.put(`employee_kpis/${lost.id}`, { employee_kpi: { checked: false } })
  await client.choose('Department', 'Stores')
  await client.choose('Employee', 'Uma')
  await client.click('Unassigned')
  await client.click('Assign KPI-1 - Visits on time')
  await client.click('Assign')
  await client.see('The employee no longer has this KPI.')
  // The two original records are still active, and the ended one of 20 % must not join them.
  expect(rows().filter(({ active }) => active)).toHaveLength(2)
  await client.click('Cancel')

  await client.click('Set weightage')
  await client.see('Total Weightage 100')
  // The KPI is no longer assigned, but its weightage still counts. Hiding the line would show a
  // total of 50 that nobody could explain.
  expect(await client.valueOf('Weightage of KPI-1 - Visits on time')).toBe('50')
})

it('unassigns a weightage on its first day if the server cannot delete it', async () => {
  const { backend, rows } = prepare({ withProposals: false })
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.choose('Employee', 'Uma')
  await client.fill('Effective from, KPI-1 - Visits on time', '05-03-2020')
  await client.click('Delete KPI-1 - Visits on time')
  await client.click('Delete')
  await client.see('Unassigned Successfully')
  // The record is kept and ends on its stored first day. The date typed above was not saved, so it
  // must not have any influence.
  expect(rows()).toMatchObject([{ active: false, effective_to: '2020-01-01' }, { active: true }])
})

it('includes all weightages of an employee, whatever sub-department is selected', async () => {
  const { backend, first, rows } = prepare()
  const { department_id } = first
  backend.insert('subdepartment', { name: 'Racks', department_id, dept_id: department_id, entity_id: 1 })
  const { id: subdepartment_id } = backend.rows('subdepartment').at(-1)!
  const { employee_id } = first
  const added = { department_id, subdepartment_id, employee_id, entity_id: 1, kpi_id: 3 }
  backend.insert('employee_kpis', { ...added, checked: true, effective_from: '2020-01-01' })
  // This older weightage of KPI-2 is inactive, so it appears under "Unassigned" and adds nothing
  // to the total. The third KPI has no weightage; it only places the employee in the
  // sub-department.
  backend.insert('set_weightages', {
    ...added,
    kpi_id: 2,
    subdepartment_id: null,
    weightage: 30,
    active: false,
    effective_from: '2019-01-01',
    effective_to: '2019-12-31',
  })
  const client = await openClient('/set_weightage', { backend })
  await client.choose('Department', 'Stores')
  await client.choose('Sub Department', 'Racks')
  await client.choose('Employee', 'Uma')
  await client.see('Total Weightage: 100%')
  await client.fill('Weightage of KPI-1 - Visits on time', '60')
  await client.click('Save')
  await client.see('Total Weightage must be equal to 100')
  await client.fill('Weightage of KPI-2 - Breakdowns', '40')
  await client.missAfterwards(/must be equal/)
  await client.click('Save')
  await client.see('Saved Successfully')

  await client.click('Unassigned')
  await client.click('Assign KPI-2 - Breakdowns')
  await client.click('Assign')
  // Activating the old 30 % would give KPI-2 two active weightages, so the page refuses and names
  // the current 40 %.
  await client.see('This KPI already has a weightage of 40 %')
  expect(rows().filter(({ active }) => active)).toHaveLength(2)
  await client.click('Cancel')

  await client.click('Set weightage')
  await client.see('Total Weightage 100')
})

it('lets users change the weightages of others, but not their own', async () => {
  const client = await openClient('/set_weightage', { as: 'manager' })
  await client.choose('Department', 'Service')
  // The first employee comes up twice to show that the buttons return after the user's own entry
  // has hidden them.
  for (const [name, may] of [
    ['Imran Sheikh', true],
    ['Vikram Nair', false],
    ['Imran Sheikh', true],
  ] as const) {
    await client.choose('Employee', name)
    await client.see('Total Weightage: 100%')
    const offered = () => ['Save', 'Unassign KPI-4 - Attendance'].map((button) => client.offers(button))
    // The text awaited above can still belong to the previous employee, so the buttons are polled
    // until they match.
    await expect.poll(offered).toEqual([may, may])
  }
})
