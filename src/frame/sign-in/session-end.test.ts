/*
 * Runs the client against a test backend to check what happens when the server rejects a token.
 * Storing the token 'ended' makes the next request fail; that request then waits for the password
 * dialog and is repeated with the new token. The tests cover wrong passwords, several waiting
 * requests, sign-ins from another window, late rejections and a change of user.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { $tenant } from '../requests/http'
import { session } from '../session/session'
import { signIn } from './sign-in'

type Client = Awaited<ReturnType<typeof openClient>>

const regions = ({ backend }: Client, wanted: string) =>
  backend.rows('region').filter(({ name }) => name === wanted)

const answerPassword = async (client: Client, password: string) => {
  const dialog = await client.beside('Your session has ended')
  await dialog.fill('Password', password)
  await dialog.click('Sign in')
}

test('asks for the password if the session ends on a form, and then saves its entries', async () => {
  const client = await openClient('/region/add')
  await client.fill('Region', 'Konkan')
  // The unusual name serves as a marker: signing in again must renew the token without overwriting
  // it, which is checked at the end.
  session.store({ TOKEN: 'ended', USER_NAME: 'As in this entity' })
  await client.click('Add')

  await answerPassword(client, 'wrong')
  await client.see('This password is not correct.')
  client.fail('POST', 'api/sessions/login')
  await answerPassword(client, 'asha-works')
  await client.see('Try again')
  // Neither the wrong password nor the failed login may release the waiting request, so nothing is
  // saved yet.
  expect(regions(client, 'Konkan')).toEqual([])

  await answerPassword(client, 'asha-works')
  await client.at('/region')
  expect(regions(client, 'Konkan')).toHaveLength(1)
  await client.missAfterwards('Your session has ended')
  expect(session.text('USER_NAME')).toBe('As in this entity')
  expect(client.sent('POST', 'api/sessions/login').at(-1)?.body).toMatchObject({ prefix: 'cmp_acme' })
})

test('asks once for many requests, and continues after a sign-in in another window', async () => {
  const client = await openClient('/welcome')
  const token = session.text('TOKEN')
  session.store({ TOKEN: 'ended' })
  await client.goTo('/employee')
  await client.see('Your session has ended')
  expect(client.text().match(/Your session has ended/g)).toHaveLength(1)

  session.store({ TOKEN: token })
  // Browsers send storage events only to other windows, so the test dispatches the one that this
  // window would receive.
  window.dispatchEvent(new StorageEvent('storage', { key: 'TOKEN', newValue: token }))
  await client.missAfterwards('Your session has ended')
  await client.see('Meera')
  expect(client.reads('This page is out of date')).toBe(false)
})

test.each([
  ['saves the entries after the same user', 'asha@acme.co', 'asha-works', 1],
  ['does not save the entries after someone else', 'vikram@acme.co', 'vikram-works', 0],
])('%s has signed in on the sign-in page of another window', async (_, email, password, saved) => {
  const client = await openClient('/region/add')
  await client.fill('Region', 'Konkan')
  session.store({ TOKEN: 'ended' })
  await client.click('Add')
  await client.see('Your session has ended')

  const follow = (key: 'TOKEN' | 'USER_ID') =>
    window.dispatchEvent(new StorageEvent('storage', { key, newValue: session.text(key) }))
  const { handle } = client.backend
  // Announces the new token in the middle of the sign-in, before the user's id is announced. The
  // waiting request must not go on under the wrong user at that moment: Asha's entry is saved
  // once, but Vikram's sign-in must leave it unsaved.
  client.backend.handle = (request) => {
    if (request.url.includes('get_features_by_role')) follow('TOKEN')
    return handle(request)
  }
  await signIn(email, password, 'acme')
  follow('USER_ID')
  await client.missAfterwards('Your session has ended')
  await expect.poll(() => regions(client, 'Konkan')).toHaveLength(saved)
  if (!saved) await client.see('Not saved. Sign in to continue.')
})

test('repeats requests whose old token is rejected after the user has signed in again', async () => {
  const client = await openClient('/welcome')
  session.store({ TOKEN: 'ended' })
  const { handle } = client.backend
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  // Holds back only the request that carries the old token; its repetition has the new one and
  // passes at once.
  client.backend.handle = async (request) => {
    if (request.url.includes('/late') && request.headers.authorization === 'Bearer ended') await held
    return handle(request)
  }
  // Not awaited here, because it must leave with the old token and stay open while the user signs
  // in again.
  const late = $tenant.get('region?late=/late')
  await client.goTo('/region')
  await answerPassword(client, 'asha-works')
  await client.missAfterwards('Your session has ended')
  // The rejection arrives after the renewal. The old token is remembered with its user, so the
  // request is repeated without a second dialog.
  answer()
  expect((await late).status).toBe(200)
  expect(client.reads('Your session has ended')).toBe(false)
})

test('someone else can sign in, with an empty session', async () => {
  const client = await openClient('/welcome')
  session.store({ TOKEN: 'ended' })
  await client.goTo('/region')
  await client.click('Sign in as someone else')
  await client.at('/login')
  await until(() => localStorage.length === 0, 'an empty session')
  await client.missAfterwards('Your session has ended')
})
