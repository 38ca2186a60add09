/*
 * Runs the dialog that turns employees into users against the test client's backend, and checks
 * what was saved, sent, shown and emitted. `openDialog` adds Leela, who reports to Omkar, mounts
 * the dialog and fills in role, products and date, so its callers start just before the click on
 * "Add". Disturbances such as failing requests are therefore set up between the two. The last test
 * calls `createUserFromEmployee` directly, without the dialog.
 */
import { expect, test } from 'vitest'
import { createApp, h, shallowRef } from 'vue'
import OverlayLoader from '@/frame/dialogs/OverlayLoader.vue'
import { currentOrigin } from '@/frame/session/origin'
import { session } from '@/frame/session/session'
import { createLook } from '@/kit/look/look'
import { afterThisTest } from '../../../test/cleanup'
import { openClient } from '../../../test/client'
import { settle } from '../../../test/person'
import { createUserFromEmployee } from './create-user'
import UserBulkAdd from './UserBulkAdd.vue'

/** Opens the dialog for these employees. `told` lists the events that it emits. */
async function openDialog(...names: string[]) {
  const client = await openClient('/users')
  const omkar = client.backend.row('employee', { name: 'Omkar' })
  client.backend.insert('employee', {
    name: 'Leela',
    empno: 'E099',
    email: 'leela@acme.co',
    reporting_to: omkar.id,
    is_user: '0',
    secondary_branch: [2],
    entity_id: 1,
  })
  // Read after the insert, so that `rowsOf` can find Leela as well.
  const employees = client.backend.rows('employee')
  const rowsOf = (names: string[]) =>
    names.map((wanted) => {
      const { id, name, empno, email, refno, reporting_to, is_user, secondary_branch } = employees.find(
        ({ name }) => name === wanted,
      )!
      // The dialog takes rows with other field names than the stored employees, such as `EmpNo`
      // for `empno`, so each row is translated here.
      return {
        id,
        EmpNo: String(empno),
        Name: String(name),
        refno: refno ? String(refno) : null,
        Email: String(email),
        department: 2,
        reporting_to: Number(reporting_to),
        is_user: is_user as boolean,
        secondary_branch: secondary_branch as number[],
      }
    })
  // The render function reads this ref, so assigning a new array in `open` hands the mounted
  // dialog new props without mounting it again.
  const selected = shallowRef(rowsOf(names))
  const told: string[] = []
  const app = createApp(() =>
    h(UserBulkAdd, {
      selected: selected.value,
      role_Dataset: client.backend.rows('roles') as unknown as { id: number; name: string }[],
      onSaveDialog: () => told.push('saved'),
      onCloseDialog: () => told.push('closed'),
    }),
  )
  app.use(createLook()).component('OverlayLoader', OverlayLoader)
  app.mount(document.body.appendChild(document.createElement('div')))
  afterThisTest(() => app.unmount())

  await client.choose('Roles', 'Technician')
  await client.click('Copy roles to all below')
  await client.choose('Product', 'Lift care', 'Analytics')
  await client.click('Copy products to all below')
  // Typed with the day first: 05-02-2031 is 5 February, which the grants below store as
  // 2031-02-05.
  await client.fill('Effective From', '05-02-2031')
  await client.click('Copy dates to all below')

  // Looks the user up afresh on each call, so it can be used before and after a click. It returns
  // undefined while there is no such user.
  const userOf = (name: string) => client.backend.rows('users').find((user) => user.name === name)
  return { client, told, userOf, open: (...names: string[]) => (selected.value = rowsOf(names)) }
}

test('keeps the entries for the same employees, and clears them if others are chosen', async () => {
  const { client, open } = await openDialog('Leela', 'Omkar')
  // These are new row objects for the same two people, so the entries may only depend on who is
  // chosen, not on the identity of the array or its rows.
  open('Leela', 'Omkar')
  // Gives the dialog time to react. Without the wait, the check could pass before the entries had
  // been cleared by mistake.
  await settle()
  expect(await client.valueOf('Effective From')).toBe('05-02-2031')

  open('Leela')
  await expect.poll(() => client.valueOf('Effective From')).toBe('')
})

// Omkar and Leela get two products each, which takes four requests. A failed request saves nothing
// and has to be sent again, so five are sent. If only the response is lost, the grant exists
// already and the retry must not send it again, so it stays at four.
test.each([
  ['could not be granted is granted later', 'fail', 5],
  ['was granted without a response is not granted again', 'loseResponse', 4],
] as const)('makes heads and their reportees users, and a product that %s', async (_, disturb, sent) => {
  const { client, told, userOf } = await openDialog('Leela', 'Omkar', 'Meera')
  client[disturb]('POST', 'tapi/user_products')
  await client.click('Add')
  await client.see('Users Added Successfully')
  expect(told).toEqual(['saved'])

  const leela = client.backend.row('employee', { name: 'Leela' })
  // The reference number joins employee number, entity and employee id: E099, 1 and the id that
  // the backend gave Leela.
  expect(leela.refno).toBe(`E099-1-${leela.id}`)
  expect(userOf('Leela')).toMatchObject({
    reporting_to_id: userOf('Omkar')?.id,
    roles: userOf('Omkar')?.roles,
    emp_ref_no: leela.refno,
    secondary_branch: [2],
  })
  expect(userOf('Omkar')?.emp_ref_no).toBe(client.backend.row('employee', { name: 'Omkar' }).refno)
  const inCharge = client.sent('GET', 'tapi/update_userTo/service').map(({ query }) => query.get('user_id'))
  // Leela was chosen first, but Omkar comes first here: he is her head, and her account needs the
  // id of his as `reporting_to_id`.
  expect(inCharge).toEqual([String(userOf('Omkar')?.id), String(userOf('Leela')?.id)])
  expect(client.sent('POST', 'tapi/users')).toHaveLength(2)
  await client.see('These products could not be granted: Omkar (Lift care)')
  await client.click('Try again')
  await client.see('Products granted')
  // Leaves out the grants of other users, so that exactly two users with two products each remain.
  const grants = client.backend
    .rows('user_products')
    .filter(({ users_id }) => [userOf('Omkar')?.id, userOf('Leela')?.id].includes(Number(users_id)))
  expect(grants.map(({ effective_from }) => effective_from)).toEqual(Array(4).fill('2031-02-05'))
  expect(client.sent('POST', 'tapi/user_products')).toHaveLength(sent)
  expect(client.backend.rows('analytics_users').map(({ email }) => email)).toEqual([
    'omkar@acme.co',
    'leela@acme.co',
  ])
})

test('keeps an employee who could not be marked as a user, and creates no second account', async () => {
  const { client, told, userOf } = await openDialog('Ravi', 'Tara')
  const tara = client.backend.row('employee', { name: 'Tara' })
  // Tara's account is created, but the request that marks her employee record as a user fails.
  // This leaves her half done, while Ravi is finished.
  client.fail('PUT', `tapi/employee/${tara.id}`)
  await client.click('Add')
  await client.see('Not added: tara@acme.co')
  expect(told).toEqual([])
  // Ravi's row has gone, so the email field that is found now belongs to Tara.
  expect(await client.valueOf('Email')).toBe('tara@acme.co')

  await client.click('Add')
  await client.see('Users Added Successfully')
  // Counts both attempts: one request for Ravi and one for Tara. The second click must continue
  // with Tara's existing account.
  expect(client.sent('POST', 'tapi/users')).toHaveLength(2)
  expect(client.backend.rows('employee').find(({ id }) => id === tara.id)).toMatchObject({ is_user: true })
  expect(userOf('Tara')).toBeDefined()
  expect(told).toEqual(['saved'])
})

test('creates users for the company in which the employees were chosen', async () => {
  const { client, userOf } = await openDialog('Ravi')
  const { id } = client.backend.row('users', { email: 'asha@acme.co' })
  // Changes company and user in the session while the dialog is open. The accounts must still get
  // entity 1 and Asha's id as their creator, not 2 and 99.
  session.store({ ENTITY_ID: '2', USER_ID: '99' })
  await client.click('Add')
  await client.see('Users Added Successfully')
  expect(userOf('Ravi')).toMatchObject({ entity_id: 1, entity: [1], created_by: id })
  for (const { body } of client.sent('POST', 'tapi/user_products'))
    expect(body).toMatchObject({ user_products: { entity: ['1'] } })
})

test('lists employees whose head has no account, and then closes', async () => {
  // Omkar is Leela's head, but he has no account and is not chosen along with her, so there is no
  // user she could report to.
  const { client, told } = await openDialog('Leela')
  await client.click('Add')
  await client.see('Please Update "Reporting To" to following E-MailIDs: 1 . leela@acme.co')
  expect(client.sent('POST', 'tapi/users')).toEqual([])
  expect(told).toEqual([])
  await client.click('OK')
  // Confirming the message emits "saved" although no account was created, and "closed" is not
  // emitted.
  expect(told).toEqual(['saved'])
})

test('makes the head of the organisation a user who reports to no one', async () => {
  const { backend } = await openClient('/users')
  const stored = { name: 'Hema', empno: 'E100', email: 'hema@acme.co', entity_id: 1 }
  const { id } = backend.insert('employee', { ...stored, higher_position: true, reporting_to: 0 })
  const head = {
    id,
    EmpNo: 'E100',
    Name: 'Hema',
    Email: 'hema@acme.co',
    higher_position: true,
    reporting_to: 0,
  }
  const options = { mail: false, origin: currentOrigin() }
  // An empty email has to be refused. The same employee with an email then succeeds, which shows
  // that the email alone made the difference.
  await expect(createUserFromEmployee({ ...head, Email: '' }, [2], [], options)).rejects.toThrow(/no email/)
  await createUserFromEmployee(head, [2], [], options)
  // `reporting_to: 0` means no head here and must be stored as null, not as a user id of 0.
  expect(backend.row('users', { name: 'Hema' })).toMatchObject({
    reporting_to_id: null,
    emp_ref_no: `E100-1-${id}`,
  })
})
