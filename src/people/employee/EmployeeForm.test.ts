/*
 * Drives the employee form through a client with a simulated backend, and checks both what the
 * user sees and which requests and rows result. A typical test opens a page, waits until "Save" is
 * offered, changes fields, saves, and waits for the list page before it reads the stored rows.
 * Work that goes on after the save, such as updates of user accounts, has to be polled for.
 * Failures are registered on the client before the action that sends the request. Two tests call
 * the updater directly instead of using the form.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { withChangedResponse, without } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'
import { settle } from '../../../test/person'
import { shownDate, today } from '@/kit/values/dates'
import { employeeForm, type EmployeeRecord } from './employee-form'
import { employeeUpdater } from './update-employee'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Compares the first name exactly, so the newcomer typed as " Zoya " is found only if the form has
 * trimmed the name. The rows are read at each call, so call it again after a change.
 */
const stored = ({ backend }: Client, name: string) =>
  backend.rows('employee').filter((employee) => employee.name === name)

it('never gives the same number to two employees', async () => {
  const client = await openClient('/employee')
  await client.goTo('/employee_mstr/add')
  await expect.poll(() => client.valueOf('Employee No')).toBe('E019')
  await fillNewcomer(client)
  await client.fill('Email', 'zoya')
  await client.see('E-mail must be valid')
  await client.fill('Email', 'zoya@acme.co')
  // Lower case makes no difference: the number still counts as taken, and the save stops before a
  // row is stored.
  await client.fill('Employee No', 'e004')
  await client.click('Save')
  await client.see('Employee No exists!')
  await client.click('OK')
  expect(stored(client, 'Zoya')).toEqual([])
  // Someone else takes the proposed number in the meantime.
  await client.fill('Employee No', 'E019')
  // Uma's row also uses up the id that the form expected. Zoya's number still equals the proposal,
  // so the adder replaces it with one made from the id that Zoya really gets. If Uma gets 19, Zoya
  // gets 20 and the number E020.
  client.backend.insert('employee', { name: 'Uma', empno: 'E019', entity_id: 1 })
  // Users without the right to look up accounts can still save.
  client.fail('GET', 'tapi/validate_mail_user/zoya%40acme.co/1', 403)
  await client.click('Save')
  await client.at('/employee')
  const [zoya] = stored(client, 'Zoya')
  // The expected text is right for ids of two digits: 20 gives E020.
  expect(zoya).toMatchObject({ empno: `E0${zoya!.id}` })
})

/**
 * Fills just enough for a save to succeed. Appraisers and reviewer are left out because the form
 * derives them from the chosen head. The spaces around the name are intended, see `stored`.
 */
async function fillNewcomer(client: Client) {
  await client.fill('Employee Name', ' Zoya ')
  await client.fill('Email', 'zoya@acme.co')
  await client.choose('Department', 'Service')
  await client.choose('Designation', 'Technician')
  await client.choose('Reporting To', 'Farah Khan')
}

it('adds an employee only once if the second step fails at first', async () => {
  const client = await openClient('/employee')
  await client.goTo('/employee_mstr/add')
  await expect.poll(() => client.valueOf('Employee No')).toBe('E019')

  // Another tab cannot be opened while mandatory fields are empty. The message names them instead.
  await client.click('Personal')
  await client.see('Please fill Employee Name, Email, Department,')
  await client.click('OK')
  await fillNewcomer(client)
  await client.see('Appraiser 2 * Arjun Mehta')
  await client.see('Reviewer * Vikram Nair')
  // A name of nothing but spaces counts as empty.
  await client.fill('Employee Name', '  ')
  await client.click('Save')
  await client.see('Employee Name is required')
  await client.fill('Employee Name', 'Zoya')

  // The request that has to fail carries the new id in its address, so the id is worked out before
  // the row exists: one above the highest so far.
  const next = Math.max(...client.backend.rows('employee').map(({ id }) => Number(id))) + 1
  client.fail('PUT', `tapi/employee/${next}`)
  await client.click('Save')
  await client.see('Nothing you entered is lost')
  await client.fill('Last Name', 'Ali')
  await client.click('Save')
  await client.at('/employee')

  // The second "Save" continues with the employee that the first one created. So there is a single
  // POST, and the last name typed between the two attempts is still stored.
  expect(client.sent('POST', 'tapi/employee')).toHaveLength(1)
  expect(stored(client, 'Zoya')).toEqual([
    expect.objectContaining({ empno: `E0${next}`, last_name: 'Ali', appraisers: 2 }),
  ])
})

it('adds an employee if the server supports only the calls it has promised', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/employee', { backend })
  await client.goTo('/employee_mstr/add')
  // The number must be proposed here too, although this backend is created without proposals.
  await expect.poll(() => client.valueOf('Employee No')).toBe('E019')
  await fillNewcomer(client)
  await client.click('Save')
  await client.at('/employee')
  expect(stored(client, 'Zoya')).toMatchObject([{ email: 'zoya@acme.co', department_id: expect.any(Number) }])
})

it('adds an employee only once, with later corrections, if the response was lost', async () => {
  const client = await openClient('/employee_mstr/add')
  await fillNewcomer(client)
  // The form gets no answer, so it cannot tell whether the employee was created. After `reconnect`
  // the next save has to find that out before it creates anything.
  client.cutOff('POST', 'tapi/employee')
  await client.click('Save')
  await client.see('This may not have been saved. What you entered is still here')
  client.reconnect()
  await client.fill('Email', 'zoya.ali@acme.co')
  await client.click('Save')
  await client.at('/employee')
  // An array in `toMatchObject` must also agree in length, so a second Zoya would fail here. The
  // corrected email has to end up in the one existing row.
  expect(stored(client, 'Zoya')).toMatchObject([{ email: 'zoya.ali@acme.co' }])
})

it('links a new employee to the account with the same email, and hands over a TBD position', async () => {
  const backend = createBackend()
  // An inactive account that already has the newcomer's email. It is to be linked to the new
  // employee, and the user is told at the end that it is inactive.
  const held = { name: 'Zoya Ali', email: 'zoya@acme.co', entity: [1], entity_id: 1, active: false }
  const account = backend.insert('users', held)
  // The open position T1 has employee 4 in its list of reportees and employee 10 in its list for
  // the reviewer. After the handover both must point to the newcomer.
  const position = backend.insert('employee', {
    name: 'Open',
    empno: 'T1',
    entity_id: 1,
    tbd: true,
    reportees_list: [4],
    reviewer_tbd_list: [10],
  })
  const client = await openClient('/employee_mstr/add', { backend })
  await fillNewcomer(client)
  // Ticking the box makes the position mandatory. Without one the save must stop before the POST,
  // or an employee would exist with no position to take over.
  await client.click('Takes over a TBD position')
  await client.click('Save')
  await client.see('Please fill TBD Position to continue')
  await client.click('OK')
  expect(client.sent('POST', 'tapi/employee')).toHaveLength(0)

  await client.choose('To be replaced for', 'T1')
  await client.click('Save')
  // Although it is a GET, this request makes the server hand over the position. It carries the
  // newcomer's id, so it can only follow the POST.
  await expect.poll(() => client.sent('GET', 'tapi/user_reporting_update_tbd')).toHaveLength(1)
  const [newcomer] = stored(client, 'Zoya')
  expect(newcomer).toMatchObject({ is_user: true, tbd_id: position.id, tbd_position: 'T1' })
  // Number, entity and id make up the reference number: E019 in entity 1 with id 19 gives
  // E019-1-19.
  expect(newcomer?.refno).toBe(`${String(newcomer?.empno)}-1-${newcomer?.id}`)
  const row = (table: string, id: unknown) => backend.rows(table).find((one) => one.id === id)
  // The adder starts linking and moving the account without waiting for either, so the account may
  // change after the form has finished. Hence the polling.
  await expect.poll(() => row('users', account.id)?.emp_ref_no).toBe(newcomer?.refno)
  // The account refers to its head by an id from `users`, the employee by one from `employee`. The
  // expected id is therefore looked up among the users.
  const { id: reporting_to_id } = backend.row('users', { name: 'Farah Khan' })
  await expect.poll(() => row('users', account.id)).toMatchObject({ reporting_to_id })
  const { id: department_id } = backend.row('department', { name: 'Service' })
  expect(row('users', account.id)).toMatchObject({ department_id })
  expect(row('employee', 4)?.reporting_to).toBe(newcomer?.id)
  expect(row('employee', 10)?.reviewer).toBe(newcomer?.id)
  await client.see('zoya@acme.co belongs to the inactive user account of Zoya Ali.')
})

it('offers no "Save" for an employee that could not be loaded', async () => {
  const client = await openClient('/welcome')
  // A registered failure is used up by one request, which is why "Try again" succeeds below.
  client.fail('GET', 'tapi/employee/4')
  await client.goTo('/employee_mstr/edit/4')
  await client.see('could not be loaded')
  expect(client.offers('Save')).toBe(false)
  await client.click('Try again')
  await expect.poll(() => client.offers('Save')).toBe(true)
  expect(await client.valueOf('Employee Name')).toBe('Imran')
})

it('opens the tab that the arrow keys reach, or leads to the first empty mandatory field', async () => {
  const client = await openClient('/employee_mstr/edit/4')
  await expect.poll(() => client.offers('Save')).toBe(true)
  // Starts from the first tab each time, so the arrow key leads to the second one. The event has
  // to bubble to reach a listener on an element around the tabs, and `settle` gives the form time
  // to react.
  async function goToNextTab() {
    const tab = document.querySelector<HTMLElement>('[role="tab"]')!
    tab.focus()
    tab.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))
    await settle()
  }
  await client.fill('Email', '')
  await goToNextTab()
  await client.see('Please fill Email to continue')
  await client.click('OK')
  // Once the message is closed, the focus must be in the empty field. The input itself has no
  // label text, so the test reads the text of the surrounding `.v-input`.
  await expect.poll(() => document.activeElement!.closest('.v-input')?.textContent).toContain('Email')

  await client.fill('Email', 'imran@acme.co')
  await goToNextTab()
  await client.see('Date of Birth')
})

it('saves only once on a double-click, and while the next page is loading', async () => {
  const client = await openClient('/employee_mstr/edit/4')
  await client.fill('Last Name', 'Shaikh')
  // Holds back the list page until `open` is called, so the form stays on screen although its
  // employee is already saved.
  const open = client.holdNextPage()
  await client.click('Save')
  await client.see('Imran is saved')
  // A `detail` of 2 marks the second click of a double-click. The event must be cancelable,
  // otherwise `defaultPrevented` would stay false whatever the form does.
  const second = new MouseEvent('click', { detail: 2, bubbles: true, cancelable: true })
  document.querySelector('[type="submit"]')!.dispatchEvent(second)
  expect(second.defaultPrevented).toBe(true)
  // A separate click, not part of a double-click, must not send the employee again either while
  // the page is loading.
  await client.click('Save')
  open()
  await client.at('/employee')
  expect(client.sent('PUT', 'tapi/employee/4')).toHaveLength(1)
})

// The second entry of each case is the name of a client method. `as const` keeps it a literal
// type, so that `client[fault]` can be called below.
it.each([
  ['fails at first', 'fail', 'Nothing you entered is lost'],
  ['gets no response', 'loseResponse', 'They will not be sent again'],
] as const)(
  'saves the old reporting line only once if the request %s, and updates the user account',
  async (_, fault, told) => {
    const client = await openClient('/employee_mstr/edit/4')
    await expect.poll(() => client.offers('Save')).toBe(true)
    await client.fill('Email', 'imran.sheikh@acme.co')
    await client.choose('Reporting To', 'Arjun Mehta')
    client[fault]('POST', 'tapi/employee_histories')
    await client.click('Save')
    await client.see(told)
    await client.click('Save')
    await client.at('/employee')

    const history = client.backend.rows('employee_histories')
    // Employee 4 reported to Vikram Nair, id 2, and now reports to Arjun Mehta, id 8. The history
    // must hold the old head, 2, and just once although "Save" was clicked twice.
    expect(history).toEqual([expect.objectContaining({ employee_id: 4, reporting_to: 2 })])
    expect(stored(client, 'Imran')[0]).toMatchObject({ reporting_to: 8, email: 'imran.sheikh@acme.co' })
    // The account is updated separately from the employee and may still have the old email when
    // the list page appears.
    await expect
      .poll(() => client.backend.rows('users').some(({ email }) => email === 'imran.sheikh@acme.co'))
      .toBe(true)
  },
)

it('starts the line to a new head today, says which appraisals the new raters take over, and restores the old line', async () => {
  const backend = createBackend()
  const launched = { app_type: 'HalfYearly', appr_period: 'H1', app_cyc_flg: 'Current year', app_openflag: 1 }
  // A launched appraisal whose self-assessment began in the past. The warning about the new raters
  // needs one like it.
  backend.insert('appraisal', { ...launched, self_start_dt: '2020-01-01', entity_id: 1 })
  // Reviewer 9 is Farah Khan. Her name has to be back in the form once the old head is chosen
  // again.
  backend.insert('employee', { ...backend.row('employee', { id: 4 }), reviewer: 9 })
  const client = await openClient('/employee_mstr/edit/4', { backend: withOtherForms(backend) })
  await expect.poll(() => client.offers('Save')).toBe(true)
  const saved = await client.valueOf('Effective From')
  const warning = /The new appraisers and reviewer also take over H1 \d{4}-\d\d/
  await client.choose('Reporting To', 'Arjun Mehta')
  await expect.poll(() => client.valueOf('Effective From')).toBe(shownDate(today()))
  await client.see(warning)
  // Going back to the saved head undoes the whole change: the start date is no longer today's, the
  // stored reviewer returns and the warning disappears.
  await client.choose('Reporting To', 'Vikram Nair')
  await expect.poll(() => client.valueOf('Effective From')).toBe(saved)
  await client.see('Reviewer * Farah Khan')
  expect(client.reads(warning)).toBe(false)

  // Dates are typed with the day first, so this is 5 January 2099, stored as 2099-01-05.
  await client.fill('Effective From', '05-01-2099')
  await client.see('The changes apply as soon as they are saved')
  // A new head normally sets the start date to today. A date that the user has typed must survive
  // that, as the stored row shows.
  await client.choose('Reporting To', 'Arjun Mehta')
  await client.click('Save')
  await client.at('/employee')
  expect(stored(client, 'Imran')[0]).toMatchObject({ reporting_to: 8, effectivefrom: '2099-01-05' })
})

it('keeps the start date of an employee who gets a head for the first time, and gives no advice about raters', async () => {
  const backend = createBackend()
  const launched = { app_type: 'HalfYearly', appr_period: 'H1', app_cyc_flg: 'Current year', app_openflag: 1 }
  backend.insert('appraisal', { ...launched, self_start_dt: '2020-01-01', entity_id: 1 })
  // Zero in these fields means that nobody is chosen, so the employee has no reporting line that a
  // new head could end.
  const alone = { reporting_to: 0, appraiser1: 0, appraiser2: 0, reviewer: 0, effectivefrom: '2024-06-03' }
  backend.insert('employee', { ...backend.row('employee', { id: 4 }), ...alone })
  const client = await openClient('/employee_mstr/edit/4', { backend })
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.choose('Reporting To', 'Arjun Mehta')
  await client.see('Appraiser 1 * Arjun Mehta')
  // Waits for the launched appraisals to be requested. Without this, the check for missing advice
  // could pass merely because nothing had been asked yet.
  await expect.poll(() => client.sent('GET', 'tapi/launchedAppsforAppraisal')).toHaveLength(1)
  expect(await client.valueOf('Effective From')).toBe('03-06-2024')
  expect(client.reads('also take over')).toBe(false)
})

it.each([
  ['of another one', true, 'Meera Iyer has the same email address. Save again to add another employee.'],
  ['of someone who has left', false, 'Someone with this email address may have left.'],
])('asks once before it adds an employee with the email %s', async (_, active, question) => {
  const client = await openClient('/employee_mstr/add')
  // The capital M checks that upper and lower case make no difference when emails are compared.
  const email = active ? 'Meera@acme.co' : 'uma@acme.co'
  if (!active) client.backend.insert('employee', { name: 'Uma', email, active, entity_id: 1 })
  await fillNewcomer(client)
  await client.fill('Email', email)
  await client.click('Save')
  await client.see(question)
  await client.click('OK')
  // The first "Save" only asks. The second, with the same email, counts as consent and adds the
  // employee.
  expect(client.sent('POST', 'tapi/employee')).toEqual([])
  await client.click('Save')
  await client.see('Zoya is added as')
})

it('does not say that someone has left if the server only says that the email is taken', async () => {
  // Removes the id from the answer to the email check. The form then knows that the email is taken
  // but not by whom, so it may neither name anyone nor claim that they have left.
  const backend = withChangedResponse(createBackend(), 'validate_mail/', without(['id']))
  const client = await openClient('/employee_mstr/add', { backend })
  await fillNewcomer(client)
  await client.fill('Email', 'meera@acme.co')
  await client.click('Save')
  await client.see('Another employee has the same email address. Save again to add another employee.')
})

it('gives the user account the new email, head and department', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/employee_mstr/edit/4', { backend })
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.fill('Email', 'imran.sheikh@acme.co')
  await client.choose('Department', 'Sales')
  await client.choose('Reporting To', 'Arjun Mehta')
  await client.click('Save')
  await client.at('/employee')
  // The advice to correct the name belongs to a changed name, and here the name stays the same.
  expect(client.reads('Correct the name')).toBe(false)
  // Looks the account up again at each call, by the new email, because its head and department
  // arrive in a later request.
  const account = () => backend.row('users', { email: 'imran.sheikh@acme.co' })
  const { id: reporting_to_id } = backend.row('users', { name: 'Arjun Mehta' })
  await expect.poll(() => account().reporting_to_id).toBe(reporting_to_id)
  const { id: department_id } = backend.row('department', { name: 'Sales' })
  // The email goes first, in a request of its own, followed by department and head together.
  // `toEqual` checks this order and that no other field is sent.
  expect(client.sent('PUT', `tapi/users/${account().id}`).map(({ body }) => body)).toEqual([
    { email: 'imran.sheikh@acme.co', user: { email: 'imran.sheikh@acme.co' } },
    { user: { department_id, reporting_to_id } },
  ])
})

it('refuses a head who reports to the employee, and an email that someone else has', async () => {
  const client = await openClient('/employee_mstr/edit/2')
  await expect.poll(() => client.offers('Save')).toBe(true)
  // Imran already reports to Vikram, who is employee 2. With Imran as his head the line would run
  // 2, 4, 2 and never reach the top.
  await client.choose('Reporting To', 'Imran Sheikh')
  await client.click('Save')
  await client.see('Employees cannot report to themselves, not even through others.')
  await client.click('OK')
  await client.choose('Reporting To', 'Asha Rao')

  // An account without an employee. Together with Meera's address it shows that an email is
  // refused whether an employee or only an account has it.
  const desk = client.backend.insert('users', { name: 'Desk', email: 'desk@acme.co', entity_id: 1 })
  for (const email of ['Meera@acme.co', String(desk.email)]) {
    await client.fill('Email', email)
    await client.click('Save')
    await client.see(`${email} is already in use.`)
  }
  expect(client.sent('PUT', 'tapi/employee/2')).toEqual([])

  // Users without the right to look up emails can still save.
  client.fail('GET', 'tapi/validate_mail/vik%40acme.co', 403)
  // The lookup of this address answers 403, which must count as "unknown" and not as "taken".
  await client.fill('Email', 'vik@acme.co')
  await client.fill('Last Name', 'Nayar')
  await client.click('Save')
  // The last name was changed too, but the account keeps its old name, so the message sends the
  // user there.
  await client.see('Vikram is saved. Correct the name under "Users", too.')
})

it('warns that an account was not updated only if it should have changed', async () => {
  const client = await openClient('/welcome')
  const opened = client.backend.row('employee', { id: 4 }) as EmployeeRecord
  // Uma has the same email and is also marked as a user, so the email alone no longer tells whose
  // account it is.
  const uma = client.backend.insert('employee', { email: opened.email, is_user: true, entity_id: 1 })
  const update = employeeUpdater(opened)

  await update({ ...employeeForm(opened), qualification: 'ITI' })
  // The updater goes on after `update` has returned. Waiting until it has asked for Uma ensures
  // that the missing warning is not just a late one.
  await expect.poll(() => client.sent('GET', `tapi/employee/${uma.id}`)).toHaveLength(1)
  await update({ ...employeeForm(opened), qualification: 'Diploma' })
  expect(client.reads('stays as it is')).toBe(false)
  // A secondary branch concerns the account as well, unlike a qualification, so now the user must
  // hear that the account was left alone.
  await update({ ...employeeForm(opened), secondary_branch: [2] })
  await client.see('stays as it is')
})

it('retries a failed update of the user account with the latest email of the employee', async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  const opened = backend.row('employee', { id: 4 }) as EmployeeRecord
  const account = backend.row('users', { email: opened.email })
  client.fail('PUT', `tapi/users/${account.id}`)
  await employeeUpdater(opened)({ ...employeeForm(opened), email: 'imran.s@acme.co' })
  await client.see('The user account could not be updated')

  backend.insert('employee', { ...backend.row('employee', { id: 4 }), email: 'sheikh@acme.co' })
  await client.click('Try again')
  await expect.poll(() => backend.row('users', { id: account.id }).email).toBe('sheikh@acme.co')
})

it('clears the sub-department of the previous department before it saves', async () => {
  const backend = createBackend()
  const [sales] = backend
    .rows('department')
    .filter(({ name, entity_id }) => name === 'Sales' && entity_id === 1)
  // Belongs to department 2, so it no longer fits once Sales is chosen.
  const night = backend.insert('subdepartment', { name: 'Night shift', department_id: 2, entity_id: 1 })
  backend.insert('employee', { ...backend.row('employee', { name: 'Imran' }), subdepartment_id: night.id })
  const client = await openClient('/employee_mstr/edit/4', { backend })
  await expect.poll(() => client.offers('Save')).toBe(true)

  const list = `tapi/subdepartment/${sales!.id}/getbydepartment`
  // Two failures for two requests: one when the department is chosen, one at the first "Save". The
  // form cannot tell whether the sub-department still fits, so it does not save. The second "Save"
  // loads the list and clears the field.
  client.fail('GET', list)
  client.fail('GET', list)
  await client.choose('Department', 'Sales')
  await client.click('Save')
  await client.see('The sub-departments or sub-channels could not be loaded. Try again.')
  expect(client.sent('PUT', 'tapi/employee/4')).toEqual([])
  await client.click('Save')
  await client.at('/employee')
  expect(stored(client, 'Imran')[0]).toMatchObject({ department_id: sales!.id, subdepartment_id: null })
})

it('does not need the list of sub-departments if none is chosen', async () => {
  const client = await openClient('/employee_mstr/edit/4')
  await expect.poll(() => client.offers('Save')).toBe(true)
  const [sales] = client.backend.rows('department').filter(({ name }) => name === 'Sales')
  client.fail('GET', `tapi/subdepartment/${sales!.id}/getbydepartment`)
  await client.choose('Department', 'Sales')
  // The first failure is used up by choosing the department, this one would meet a request made by
  // "Save". Imran has no sub-department here, so neither may prevent the save.
  client.fail('GET', `tapi/subdepartment/${sales!.id}/getbydepartment`)
  await client.click('Save')
  await client.at('/employee')
  expect(stored(client, 'Imran')[0]).toMatchObject({ department_id: sales!.id })
})

it('chooses the new channel of a new sub-channel', async () => {
  const client = await openClient('/employee_mstr/edit/4', { backend: withOtherForms(createBackend()) })
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.click('Add Sub Channel')
  const subchannel = await client.beside('Add Subchannel')
  await subchannel.fill('Subchannel', 'Web shop')
  await subchannel.click('Add Channel')
  const channel = await client.beside('Add channel')
  await channel.fill('Channel', 'Events')
  await channel.click('Add')
  // The channel added in the inner dialog must be chosen in the sub-channel's dialog before that
  // one is saved. Afterwards the employee form shows both.
  await subchannel.see('Events')
  await subchannel.click('Add')
  await client.see('Sub Channel/Sub Division Web shop')
  await client.see('Channel/Division Events')
})

it('chooses the team, area, location and route that were just added', async () => {
  const client = await openClient('/employee_mstr/edit/4', { backend: withOtherForms(createBackend()) })
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.click('Field work')
  // Adds a record in a dialog beside the form and waits until the form shows its name. The order
  // of the calls matters, since the location is added to the area "East" from the call before.
  // `save` is the label of the button, which differs for locations.
  const add = async (
    what: string,
    name: string,
    field: string,
    choices: [string, ...string[]][],
    save = 'Save',
  ) => {
    await client.click(`Add ${what}`)
    const dialog = await client.beside(`Add ${what}`)
    await dialog.fill(field, name)
    for (const [label, ...options] of choices) await dialog.choose(label, ...options)
    await dialog.click(save)
    await client.see(name)
  }
  await add('Team', 'Night', 'Team Name', [['Department', 'Service']])
  await add('Area', 'East', 'Area Name', [['Branch', 'Delhi']])
  await add(
    'Location',
    'Noida',
    'Location',
    [
      ['Area', 'East'],
      ['State', 'Delhi'],
    ],
    'add',
  )
  await add('Route', 'Delhi 9', 'Route Name', [['Location', 'Saket', 'Dwarka']])
  await client.click('Save')
  await client.at('/employee')
  const { backend } = client
  // These fields are lists that may already hold other ids, so the test only asks that the new one
  // is among them.
  const added = (table: string, row: Record<string, unknown>) =>
    expect.arrayContaining([backend.row(table, row).id])
  expect(stored(client, 'Imran')[0]).toMatchObject({
    team_id: added('team', { team_name: 'Night' }),
    area_id: added('area_mstr', { name: 'East' }),
    location: added('location_mstr', { location: 'Noida' }),
    route_id: added('route_mstr', { routeno: 'Delhi 9' }),
  })
})

it('lets the user type coordinates during an address lookup, and saves the latest address', async () => {
  const backend = createBackend()
  // Keeps the original handler, which still answers whatever is not an address lookup.
  const { handle } = backend
  backend.handle = async (request) => {
    const [, place] = /geocode.*latlng=([^&]+)/.exec(request.url) ?? []
    if (!place) return handle(request)
    const isFirst = place.endsWith('77')
    // The lookup for longitude 77 takes 200 ms and the later one for 77.5 only 100 ms, so the
    // older answer can arrive last. It must not overwrite "New street".
    await new Promise((resolve) => setTimeout(resolve, isFirst ? 200 : 100))
    const results = [{ formatted_address: isFirst ? 'Old street' : 'New street' }]
    return { status: 200, headers: {}, body: JSON.stringify({ results }) }
  }
  const client = await openClient('/employee_mstr/edit/4', { backend })
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.click('Field work')
  await client.fill('Longitude', '77')
  await client.fill('Latitude', '28')
  // A lookup must not cover the form with the waiting indicator, or the user could not go on
  // typing.
  expect(document.querySelector('[role="progressbar"][aria-label="Please wait"]')).toBeNull()
  await client.fill('Longitude', '77.5')
  // Clicked while a lookup may still be running. The save has to wait for it, since the stored
  // address must match longitude 77.5.
  await client.click('Save')
  await client.at('/employee')
  expect(stored(client, 'Imran')[0]).toMatchObject({ longitude: '77.5', address: 'New street' })
})

it('selects an address found while the user is in its field, so that typing replaces it', async () => {
  const backend = createBackend()
  backend.insert('employee', { ...backend.row('employee', { id: 4 }), address: 'Old street' })
  const { handle } = backend
  // `asked` holds back the lookup until the test calls `answer`. The promise runs its callback at
  // once, so the empty function is replaced before anyone can call it.
  let answer = () => {}
  const asked = new Promise<void>((resolve) => (answer = resolve))
  backend.handle = async (request) => {
    if (request.url.includes('geocode')) await asked
    return handle(request)
  }
  const client = await openClient('/employee_mstr/edit/4', { backend })
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.click('Field work')
  await client.fill('Latitude', '28')
  await client.fill('Longitude', '77')
  // The field is found by its old value, so this has to happen before the new address arrives.
  const field = [...document.querySelectorAll('input')].find(({ value }) => value === 'Old street')!
  field.focus()
  answer()
  await expect.poll(() => field.value).not.toBe('Old street')
  // A selection from 0 to the full length means that the next key replaces the whole address.
  await expect.poll(() => [field.selectionStart, field.selectionEnd]).toEqual([0, field.value.length])
})

it('lets two appraisers change places', async () => {
  const client = await openClient('/employee_mstr/edit/4')
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.choose('Reporting To', 'Arjun Mehta')
  await client.see('Appraiser 2 * Vikram Nair')
  // Vikram Nair is already appraiser 2. Choosing him as appraiser 1 moves Arjun Mehta to his
  // place, so nobody is listed twice and no field is left empty.
  await client.choose('Appraiser 1', 'Vikram Nair')
  await client.see('Appraiser 1 * Vikram Nair')
  await client.see('Appraiser 2 * Arjun Mehta')
})

it('focuses a new phone number', async () => {
  const client = await openClient('/employee_mstr/edit/4')
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.click('Add a number')
  expect(document.activeElement!.closest('.v-input')?.textContent).toContain('Mobile No 2')
})

it('tells people with the same name apart by their numbers', async () => {
  const backend = createBackend()
  // A second Arjun Mehta. The choice then has to show the number in brackets, and the stored id
  // proves that the right one was taken.
  const { id } = backend.insert('employee', { name: 'Arjun', last_name: 'Mehta', empno: 'E77', entity_id: 1 })
  const client = await openClient('/employee_mstr/edit/4', { backend })
  await client.see('Reporting To * Vikram Nair')
  await client.choose('Reporting To', 'Arjun Mehta (E77)')
  await client.click('Save')
  await client.at('/employee')
  expect(stored(client, 'Imran')[0]).toMatchObject({ reporting_to: id })
})

it('names a designation that has been inactivated', async () => {
  const backend = createBackend()
  // Inactivates the designation that employee 4 has. The form must still show its name.
  backend.insert('designation', { ...backend.row('designation', { name: 'Technician' }), active: false })
  const client = await openClient('/employee_mstr/edit/4', { backend })
  await client.see('Designation * Technician')
})

it('shows an employee without a form', async () => {
  const client = await openClient('/employee_mstr/view/4')
  await client.see('Imran Sheikh')
  // In the form these labels carry an asterisk for mandatory fields. The view shows them without
  // it.
  await client.see('Reporting To Vikram Nair')
  await client.see('Department Service')
  expect(client.offers('Save')).toBe(false)
  expect(client.offers('Edit')).toBe(true)
})

it('saves the head of the organisation, who has no appraisers', async () => {
  const client = await openClient('/employee')
  const top = client.backend.rows('employee').find(({ higher_position }) => higher_position)!
  await client.goTo(`/employee_mstr/edit/${top.id}`)
  await expect.poll(() => client.offers('Save')).toBe(true)
  await client.fill('Last Name', 'Menon')
  await client.click('Personal')
  await client.fill('Qualification', 'MBA')
  await client.click('Save')
  await client.at('/employee')
  // The head of the organisation has 0 as head and null as raters. Saving other fields must
  // neither demand raters nor turn one empty value into the other.
  const untouched = { reporting_to: 0, appraiser1: null, reviewer: null }
  expect(stored(client, String(top.name))).toMatchObject([
    { last_name: 'Menon', qualification: 'MBA', ...untouched },
  ])
})

it('shows the names of people who work for another company', async () => {
  const client = await openClient('/employee')
  // Uma belongs to entity 2 while Kim belongs to entity 1, so a list of Kim's own company would
  // not contain the reviewer's name.
  const { id: reviewer } = client.backend.insert('employee', { name: 'Uma', entity_id: 2 })
  const { id } = client.backend.insert('employee', { name: 'Kim', reviewer, entity_id: 1 })
  for (const page of ['edit', 'view']) {
    await client.goTo(`/employee_mstr/${page}/${id}`)
    // The asterisk is optional in the pattern because the edit page shows it and the view page
    // does not.
    await client.see(/Reviewer( \*)? Uma/)
  }
})

it('removes a pasted dialling code that is already chosen', async () => {
  const client = await openClient('/employee_mstr/edit/4')
  await expect.poll(() => client.offers('Save')).toBe(true)
  // The leading space, the code +91 and the hyphen all have to go, which leaves the ten digits.
  await client.fill('Mobile No', ' +91-9876543210')
  expect(await client.valueOf('Mobile No')).toBe('9876543210')
})
