/*
 * Drives the login and forgotten-password pages through a test client with a simulated backend.
 * The tests sign in or request a code as a person would, then compare what the page shows with the
 * path, the session and the requests sent. With `as: null` a client starts without a signed-in
 * user. Texts that appear after a request are awaited first, because the session and path only
 * have their final values then.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { openClient } from '../../../test/client'
import { hidePage } from '../../../test/hidden-page'
import { createBackend } from '../../../backend/backend'
import { session } from '../session/session'

/**
 * Returns after the click, not after the answer, so callers wait for a text before they check the
 * session or the path.
 */
async function signIn(client: Awaited<ReturnType<typeof openClient>>, email: string, password: string) {
  await client.fill('E-mail', email)
  await client.fill('Password', password)
  await client.click('Sign in')
}

test('signs in despite spaces around the entries, and opens the first screen', async () => {
  const client = await openClient('/', { as: null })
  await client.at('/login')
  // Both entries are trimmed before they are sent, so ' asha-works ' arrives as 'asha-works'.
  await signIn(client, ' asha@acme.co ', ' asha-works ')
  await client.see("Asha Rao's Space")
  expect(client.path).toBe('/show_list')
  expect(client.sent('POST', 'api/sessions/login')[0]?.body).toEqual({
    email: 'asha@acme.co',
    password: 'asha-works',
    prefix: 'cmp_acme',
  })
  // Asha has more than one entity, so `onlyEntity` selects none and the page has to ask.
  await client.see('Where do you want to work?')
})

test('a wrong password is rejected and leaves no session', async () => {
  const client = await openClient('/login', { as: null })
  await signIn(client, 'asha@acme.co', 'wrong')
  await client.see('Invalid credentails')
  expect([session.text('TOKEN'), client.path]).toEqual(['', '/login'])
})

// 'asha@acme' has no dot after the @, but judging it is left to the server. The check for no
// requests has to come before the password is filled in.
test('sends nothing while a field is empty, but does not reject an email that only looks wrong', async () => {
  const client = await openClient('/login', { as: null })
  await client.fill('E-mail', 'asha@acme')
  await client.click('Sign in')
  await client.see('Password is required')
  expect(document.activeElement).toHaveProperty('type', 'password')
  expect(client.sent('POST', 'api/sessions/login')).toEqual([])
  await client.fill('Password', 'asha-works')
  await client.click('Sign in')
  await client.see('Invalid credentails')
})

test('reports a server error', async () => {
  const client = await openClient('/login', { as: null })
  client.fail('POST', 'api/sessions/login')
  await signIn(client, 'asha@acme.co', 'asha-works')
  await client.see('server error')
})

test('does not sign in users whose rights cannot be loaded', async () => {
  const client = await openClient('/login', { as: null })
  const { id } = client.backend.row('users', { email: 'asha@acme.co' })
  // The failure applies to one request only, which is why the second attempt below succeeds with
  // the same entries.
  client.fail('GET', `tapi/get_features_by_role/${id}`)
  await signIn(client, 'asha@acme.co', 'asha-works')
  await client.see('Your access rights could not be loaded')
  // The token was saved before the rights were requested, so it has to be removed again when that
  // request fails.
  expect(session.text('TOKEN')).toBe('')
  await signIn(client, 'asha@acme.co', 'asha-works')
  await client.see("Asha Rao's Space")
})

test('rejects users of a tenant without entities', async () => {
  const client = await openClient('/login', { as: null, tenant: 'dormant' })
  await signIn(client, 'rohan@dormant.co', 'rohan-works')
  await client.see('Client is Deactivated')
  // By now `signIn` has stored the client version and the token. Both must be gone, not just the
  // token.
  expect(localStorage).toHaveLength(0)
})

test("the platform owner cannot open a tenant's screens", async () => {
  const client = await openClient('/region', { as: 'owner' })
  await client.at('/checklist_Template_page')
  await client.see('Home')
})

test('says who can help if the service sends no codes for a new password', async () => {
  const client = await openClient('/forgotpassword', {
    as: null,
    backend: createBackend({ withProposals: false }),
  })
  await client.fill('E-mail', 'meera@acme.co')
  await client.click('Send code')
  await client.see('A new password cannot be set here. Ask your administrator for help.')
})

// The columns are the minutes away, the query on return and the text expected. The page was first
// opened for mira, but the code went to meera. Either address, in any case, or none resumes the
// code step; another address or 20 minutes starts afresh.
test.each([
  [5, '?email=mira@acme.co', 'a code is on its way'],
  [5, '?email=Meera@acme.co', 'a code is on its way'],
  [5, '', 'a code is on its way'],
  [5, '?email=imran@acme.co', 'Send code'],
  [20, '', 'Send code'],
])(
  'a page that was discarded %i minutes ago and is opened again with "%s" shows "%s"',
  async (minutes, named, shown) => {
    const client = await openClient('/forgotpassword?email=mira@acme.co', { as: null })
    await client.fill('E-mail', 'meera@acme.co')
    await client.click('Send code')
    await client.see('a code is on its way')
    const restore = hidePage()
    await client.goTo('/login')
    restore()
    // The argument still reads the real clock, because a new spy calls the original. From then on
    // the time stands still, for 5 minutes at 300,000 ms later.
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000)
    // Registered before the last steps, so the clock is restored even if one of them fails.
    onTestFinished(() => void vi.restoreAllMocks())
    await client.goTo(`/forgotpassword${named}`)
    await client.see(shown)
  },
)

test('asks for the plant again if someone has chosen one in another tab before the user signs in', async () => {
  const client = await openClient('/login', { as: null })
  // Stands for the other tab. If `signIn` kept this entity, Asha would never be asked.
  session.store({ ENTITY_ID: '2', entity_name: 'South Plant' })
  await signIn(client, 'asha@acme.co', 'asha-works')
  await client.see('Where do you want to work?')
})

test('users can replace a forgotten password with the code from the email', async () => {
  const client = await openClient('/login', { as: null })
  await client.fill('E-mail', 'meera+1@acme.co')
  await client.click('Forgot password?')
  // The plus sign must be encoded, since a bare + in a query can be read as a space.
  await client.at('/forgotpassword?email=meera%2B1%40acme.co')
  await client.fill('E-mail', 'meera@acme.co')
  await client.click('Send code')
  await client.see('a code is on its way')

  const mail = client.backend.rows('mails').at(-1)!
  const { code } = mail.parameters as { code: string }
  // Types the code with a space in front and another after its third character, as in ' 123 456'.
  // The page has to ignore both.
  await client.fill('Code from the email', ` ${code.slice(0, 3)} ${code.slice(3)}`)
  await client.fill('New password', 'monsoon-rian')
  await client.fill('Confirm the new password', 'monsoon-rain')
  await client.see('The passwords do not match')
  await client.fill('New password', 'monsoon-rain')
  await client.missAfterwards('The passwords do not match')
  await client.click('Set password')
  await client.see('Your new password is set.')
  await client.click('Sign in')
  // Signing in shows that the backend took the new password, which the message alone would not
  // prove.
  await signIn(client, 'meera@acme.co', 'monsoon-rain')
  await client.see('Meera')
})
