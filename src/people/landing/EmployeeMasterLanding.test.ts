/*
 * Drives the employee list through a client that clicks and types by visible text, against a
 * backend whose tables the tests can read and change. A typical test prepares rows, opens a page
 * with `openClient`, acts, and then checks the messages on screen, the stored rows or the requests
 * sent. `client.fail` is set just before the step that should fail, and the same step succeeds
 * when it is repeated. Results of work that the page does not wait for are polled instead of read
 * once.
 */
import { expect, test, vi } from 'vitest'
import { createBackend, type Backend } from '../../../backend/backend'
import { makeSheet, readFirstSheet } from '@/kit/values/sheets'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'
import { changeActivity } from './employee-activity'

/**
 * Matches by the start of the name, so "Imran" finds "Imran Sheikh", and only within entity 1. The
 * first match wins. If nothing matches, the result is undefined despite the `!`, and the error
 * appears where the row is used.
 */
const find = (backend: Backend, table: string, name: string) =>
  backend.rows(table).find((row) => String(row.name).startsWith(name) && row.entity_id === 1)!

test('inactivates the account of an employee who leaves, and reports if that fails', async () => {
  const client = await openClient('/employee', { backend: withOtherForms(createBackend()) })
  const account = find(client.backend, 'users', 'Imran')
  // Only the request for the account fails. The employee is inactivated by a request of its own,
  // so the success message and the error both appear.
  client.fail('PUT', `tapi/users/${account.id}`)
  await (await client.beside('Imran Sheikh')).click('Inactivate')
  await (await client.beside('Inactivate E004 - Imran Sheikh ?')).click('Inactivate')
  await client.see('Inactivated successfully')
  await client.see('The user account of E004 - Imran Sheikh is still active')

  // Repeats the change of the account alone, because the toast's action runs `switchAccount` and
  // not `changeActivity`. The mail row appears some time after the click, so it is polled.
  await client.click('Try again')
  await expect.poll(() => client.backend.rows('mails')).toMatchObject([{ kind: 'user_inactivated' }])
  // The resignation date is the start of the last reporting line, which `changeActivity` copies
  // from `effectivefrom`.
  expect(find(client.backend, 'employee', 'Imran')).toMatchObject({
    active: false,
    resignation_date: find(client.backend, 'employee', 'Imran').effectivefrom,
  })

  // The way back must switch on the account too. `changeActivity` does not wait for the account,
  // so the success message can come before the row changes, and the last check polls.
  await client.click('In Active')
  await (await client.beside('Imran Sheikh')).click('Activate')
  await (await client.beside('Activate Imran Sheikh ?')).click('Activate')
  await client.see('Activated successfully')
  await expect.poll(() => find(client.backend, 'users', 'Imran').active).toBe(true)
})

test('reports that the account of someone who leaves was not found, but only if they have one', async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  // Changes the account emails of employees 2 and 4, Vikram and Imran, so that a search by the
  // employee's own email finds no account.
  for (const id of [2, 4]) {
    const account = backend.row('users', { email: backend.row('employee', { id }).email })
    backend.insert('users', { ...account, email: `old.${account.email}` })
  }
  // Calls `changeActivity` directly, because the cases differ in `is_user`. Left out, it is
  // undefined, and `reportMissingAccount` has to look it up. A given 0 or 1 is used as it is.
  const inactivate = (Name: string, is_user?: number) => {
    const { id, email } = backend.row('employee', { name: Name })
    return changeActivity('inactivate', { id, Name, Email: String(email), is_user }, true)
  }
  await inactivate('Ravi')
  await inactivate('Tara', 0)
  await inactivate('Vikram')
  await inactivate('Imran', 1)
  await client.see('The user account of Vikram was not found and may still be active.')
  await client.see('The user account of Imran was not found and may still be active.')
  // Neither of them is a user, so a missing account is no news: Ravi's lookup says so, and Tara's
  // 0 says so without one.
  expect(client.reads(/Ravi|Tara/)).toBe(false)
  // Imran's `is_user` was passed as 1, so his record need not be read to learn whether he has an
  // account.
  expect(client.sent('GET', 'tapi/employee/4')).toEqual([])
})

test('fills in only the empty fields of incomplete employees, and keeps the selection of those that were not saved', async () => {
  const backend = createBackend()
  const department_id = find(backend, 'department', 'Sales').id
  // Both have a department but no designation, which makes them incomplete. The update must add
  // the designation and leave the department alone.
  const [uma, tom] = ['Uma', 'Tom'].map((name) =>
    backend.insert('employee', { name, empno: name, email: `${name}@acme.co`, entity_id: 1, department_id }),
  )
  // Only Uma has an account. Its email is in lower case, while the employee's starts with a
  // capital, so the two must be matched regardless of case.
  backend.insert('users', { name: 'Uma', email: 'uma@acme.co', entity_id: 1, department_id })
  const client = await openClient('/employee', { backend })
  await client.click('Incomplete')
  await client.click('Select all rows')
  await client.click('Assign (2)')
  await client.choose('Designation', 'Supervisor')
  // Tom's request fails once and Uma's succeeds. Tom must therefore stay ticked, and Uma must not.
  client.fail('PUT', `tapi/employee/${tom!.id}`)
  await client.click('Update')
  await client.see('Not saved: Tom - Tom')
  await client.see('1 chosen')
  // Sends the remaining selection again. The designation is not chosen a second time, so the entry
  // must have survived the failure.
  await client.click('Update')
  await client.missAfterwards('Incomplete')

  const placed = { department_id, designation_id: find(backend, 'designation', 'Supervisor').id }
  expect(find(backend, 'employee', 'Uma')).toMatchObject({ ...placed, upload_flag: false })
  expect(find(backend, 'employee', 'Tom')).toMatchObject(placed)
  expect(find(backend, 'users', 'Uma')).toMatchObject(placed)
  // A single request for Uma in total proves that the second click did not save her again.
  expect(client.sent('PUT', `tapi/employee/${uma!.id}`)).toHaveLength(1)
})

test('adds a new head of the organisation only once, with an account to which the others report', async () => {
  const backend = createBackend()
  // Leaves Meera as the only active employee of entity 1, and not yet marked as its head. This is
  // the state in which a new head can be placed above her.
  for (const row of backend.rows('employee')) {
    const isOnly = row.name === 'Meera'
    if (row.entity_id === 1) backend.insert('employee', { ...row, active: isOnly, higher_position: false })
  }
  const client = await openClient('/employee', { backend })
  await client.click('parent Node')
  await client.click('Add New')
  await client.see('Add Employee Details')
  // The plus button next to the products is also called "Add".
  const add = () => document.querySelector<HTMLElement>('[role="dialog"] [type="submit"]')!.click()
  // Submits the empty form first. Validation must stop it before anything is sent, or an employee
  // without a name would be created.
  add()
  await client.see('Employee First Name is required')
  expect(client.sent('POST', 'tapi/employee')).toEqual([])

  await client.fill('Employee First Name', 'Hema')
  await client.fill('Employee No', 'E100')
  await client.fill('Email', 'hema@acme.co')
  await client.choose('Roles', 'Manager')
  await client.choose('Designation', 'Managing Director')
  await client.choose('Product', 'Checklists')
  await client.fill('Effective From', '05-02-2031')
  // The account is created after the employee. Failing here leaves a head without an account,
  // which the second `add()` must complete instead of creating another head.
  client.fail('POST', 'tapi/users')
  add()
  await client.see('Not saved')
  add()
  await client.see('Employee - Hema (E100 ) added as a user!')

  // Comparing the whole filtered list also checks that there is exactly one Hema. Her `refno`
  // joins the number E100 and entity 1 to "E100-1", and the account carries the same value.
  const heads = backend.rows('employee').filter(({ name }) => name === 'Hema')
  expect(heads).toMatchObject([{ higher_position: true, is_user: true, empno: 'E100', refno: 'E100-1' }])
  expect(find(backend, 'employee', 'Meera').reporting_to).toBe(heads[0]!.id)
  const account = find(backend, 'users', 'Hema')
  expect(account.emp_ref_no).toBe('E100-1')
  // Meera's account is moved under the new one without `add` waiting for it, hence the poll.
  await expect.poll(() => find(backend, 'users', 'Meera').reporting_to_id).toBe(account.id)
  await client.see('ADD')
  // Once there is a head, the list must no longer offer to add another.
  expect(client.offers('parent Node')).toBe(false)
  expect(client.sent('POST', 'tapi/employee')).toMatchObject([
    { body: { employee: { entity_id: '1', reporting_to: 0, is_user: true } } },
  ])
  // A head reports to 0, which is no employee, so there is nothing to look up for it.
  expect(client.sent('GET', 'tapi/get_report_id/0')).toEqual([])
})

test('shows why a workbook is rejected, and retries a failed save', async () => {
  const client = await openClient('/employee')
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await client.attach('Employee workbook', await workbook(['E1', 'Uma', 'meera@acme.co']))
  await client.see('meera@acme.co is already exist')
  await client.see('Row 2, Email: meera@acme.co')
  await client.click('OK')
  expect(reload).toHaveBeenCalledOnce()
  reload.mockRestore()

  // This workbook is valid, so the failure comes from saving. "Try again" must resend the
  // employees without the file being attached again.
  client.fail('POST', 'tapi/add_employee_multiple_insert')
  await client.attach('Employee workbook', await workbook(['E1', 'Uma', 'uma@acme.co']))
  await client.see('The employees of staff.xlsx could not be saved')
  await client.click('Try again')
  await client.at('/employee_mstr/reporting')
  // `upload_flag` is true because the workbook gives Uma no department or designation. Tom below
  // has both, so his is false, even though his branch is unknown.
  expect(find(client.backend, 'employee', 'Uma')).toMatchObject({ empno: 'E1', upload_flag: true })

  await client.goTo('/employee')
  // The same import also takes comma-separated text. "Moon" matches no branch, which does not
  // reject the file: the user is asked first, and the value is still listed after saving.
  const separated =
    'EMP ID,Name,Email,Department,Designation,Branch\nE2,Tom,tom@acme.co,Service,Technician,Moon'
  await client.attach('Employee workbook', new File([separated], 'staff.csv'))
  await client.see('These values are not known here. Row 2, Branch: Moon. Save the employees without them?')
  await client.click('Yes')
  await client.at('/employee_mstr/reporting')
  await client.see('Row 2, Branch: Moon')
  expect(find(client.backend, 'employee', 'Tom')).toMatchObject({ empno: 'E2', upload_flag: false })
})

test('links imported employees to the user accounts that they already have', async () => {
  const backend = createBackend()
  // The account has another name and other capitals in its email than the imported Uma, so only a
  // comparison of emails that ignores case can link them.
  backend.insert('users', { name: 'Founder', email: 'uma@acme.co', entity: [1], entity_id: 1 })
  const client = await openClient('/employee', { backend })
  // Reading the accounts fails after the employees have been saved. The import must still move on
  // to the reporting page and offer to repeat the linking.
  client.fail('GET', 'tapi/users')
  await client.attach('Employee workbook', await workbook(['E1', 'Uma', 'Uma@acme.co']))
  await client.at('/employee_mstr/reporting')
  await client.see('Employees who may not be linked to their user accounts yet: Uma')
  await client.click('Try again')
  // Here the reference number joins the employee number, the entity and the employee's id, so the
  // id has to be read from the saved row first.
  const refno = `E1-1-${find(backend, 'employee', 'Uma').id}`
  await expect.poll(() => find(backend, 'employee', 'Uma')).toMatchObject({ is_user: true, refno })
  expect(find(backend, 'users', 'Founder').emp_ref_no).toBe(refno)
})

test('applies the search text of the active employees to the other tabs immediately', async () => {
  const client = await openClient('/employee')
  for (const row of client.backend
    .rows('employee')
    .filter(({ name }) => name === 'Farah' || name === 'Gopal')) {
    // Keeps the rest of each row and only switches it off, which puts two people in the inactive
    // tab: one who matches the search and one who does not.
    client.backend.insert('employee', { ...row, active: false })
  }
  await client.click('reset')
  await client.see('In Active 2')
  await client.fill('Search', 'farah')
  expect(client.sent('GET', 'tapi/get_employee_list_nmt_dept_desig')).toHaveLength(2)
  // The search text was typed without pressing Enter, so the other tab must pick it up as it
  // stands.
  await client.click('In Active')
  await client.see('Farah Khan')
  expect(client.reads('Gopal Verma')).toBe(false)
})

test('keeps the filter after an action, and exports what each tab contains', async () => {
  const client = await openClient('/employee')
  const { backend } = client
  // Gives the inactive tab one row from the start. After Sanjay is inactivated, its count must
  // therefore be 2.
  backend.insert('employee', { name: 'Former', empno: 'E900', entity_id: 1, active: false })
  // Catches the exported file, so that its rows can be read back instead of being downloaded.
  const made = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:employees')
  // Exports the current tab and returns the names in the file. Clearing the earlier calls first
  // makes the poll wait for this export and not accept the previous one.
  const exported = async () => {
    made.mockClear()
    await client.click('Export to excel')
    await expect.poll(() => made.mock.calls.length).toBe(1)
    const { rows } = await readFirstSheet(made.mock.calls[0]![0] as Blob)
    return rows.map(({ cells }) => cells.name)
  }
  // Exports from the second page to show that the file holds all 18 employees of the tab, not just
  // the visible page.
  await client.click('Next page')
  await client.missAfterwards('E001 - Asha Rao')
  expect(await exported()).toHaveLength(18)

  await client.click('Filter Department')
  await client.choose('Department', 'Accounts')
  await client.click('Search')
  await client.missAfterwards('Manoj Gupta')
  const listed = await exported()
  expect(listed).toContain('E003 - Meera Iyer')
  await (await client.beside('Sanjay Patel')).click('Inactivate')
  await (await client.beside('Inactivate E0')).click('Inactivate')
  await client.see('In Active 2')
  await client.missAfterwards('Sanjay Patel')
  // Meera works in the filtered department and Imran does not. Seeing only her shows that
  // reloading the list after the action has kept the filter.
  expect(client.reads('Meera Iyer') && !client.reads('Imran Sheikh')).toBe(true)

  await client.click('In Active')
  expect(await exported()).toEqual(expect.arrayContaining(['Former', 'Sanjay Patel']))
  await client.click('Active')
  await client.click('reset')
  await client.see('Imran Sheikh')
  made.mockRestore()
})

test('keeps rows of other pages ticked, and restores the search only when the user goes back', async () => {
  const client = await openClient('/employee')
  await client.click('Select E001 - Asha Rao')
  await client.click('Select E002 - Vikram Nair')
  await client.click('Next page')
  await client.missAfterwards('Vikram Nair')
  // The two ticked rows are on the first page, which is no longer shown, yet they must still
  // count.
  expect(client.reads('Add users (2)')).toBe(true)

  await client.fill('Search', 'farah')
  // Looks the field up by the text just typed and presses Enter in it, which applies the search.
  const field = [...document.querySelectorAll('input')].find(({ value }) => value === 'farah')!
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  await client.see('Showing 1 to 1 of 1 entries')
  await client.click('View E009 - Farah Khan')
  await client.at('/employee_mstr/view/9')
  // Going back must bring the filtered list and its text with it. Opening the page anew, as below,
  // must start with an empty search.
  history.back()
  await client.at('/employee')
  await client.see('Showing 1 to 1 of 1 entries')
  expect(await client.valueOf('Search')).toBe('farah')

  await client.goTo('/users')
  await client.goTo('/employee')
  await client.see('E001 - Asha Rao')
  expect(await client.valueOf('Search')).toBe('')
})

test('keeps employees selected, with their entries, if their head has to become a user first', async () => {
  const backend = createBackend()
  // Drops Ravi's id, so that the two copies become employees of their own. They differ from him in
  // name, number, email and head, and have no reference number yet.
  const { id: _, ...ravi } = find(backend, 'employee', 'Ravi')
  for (const name of ['Uma', 'Tom'])
    backend.insert('employee', {
      ...ravi,
      name,
      last_name: '',
      empno: name,
      email: `${name}@acme.co`,
      refno: null,
      reporting_to: find(backend, 'employee', 'Omkar').id,
    })
  const client = await openClient('/employee', { backend })
  await client.click('Next page')
  // Ravi can be added at once, but Uma and Tom report to Omkar, who is not a user. The selection
  // must therefore shrink from three to two.
  for (const name of ['E016 - Ravi Kulkarni', 'Tom - Tom', 'Uma - Uma']) await client.click(`Select ${name}`)
  await client.click('Add users (3)')
  await client.choose('Roles', 'Technician')
  await client.click('Copy roles to all below')
  await client.choose('Product', 'Lift care')
  await client.click('Copy products to all below')
  await client.fill('Effective From', '05-02-2031')
  await client.click('Copy dates to all below')
  await client.click('Add')
  await client.see('add that person as a user first, or together with them')
  await client.click('OK')
  await client.click('Add users (2)')
  // The date was entered before the refusal and must still be there. The email may be either one,
  // as the order of the two does not matter.
  expect(await client.valueOf('Effective From')).toBe('05-02-2031')
  expect(await client.valueOf('Email')).toMatch(/^(Uma|Tom)@acme.co$/)
})

/** Returns a workbook with one employee. */
async function workbook([empno, name, email]: string[]) {
  // All five columns are present because a missing one would reject the workbook. Department and
  // Designation stay empty, which is allowed.
  const columns = ['EMP ID', 'Name', 'Email', 'Department', 'Designation']
  const blob = await makeSheet(
    columns.map((text) => ({ text, value: text })),
    [{ 'EMP ID': empno, Name: name, Email: email }],
  )
  return new File([blob], 'staff.xlsx')
}
