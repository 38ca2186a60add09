/*
 * Runs the built push worker against a hand-made worker scope, so that no browser is needed. The
 * helper keeps the listeners that the script registers, then raises events on them and waits for
 * the work they announce. The tests check through mocks whether a notification was shown, a window
 * opened or a page focused.
 */
import { expect, test, vi } from 'vitest'
import { workerScript } from './push-worker'

const ADDRESS = 'https://acme.example.com/'

/** Runs the built script as a browser would, and returns functions that trigger its two events. */
async function startWorker(
  pages: { url: string; visibilityState: string; focus?: () => void }[],
  clientAddress = '/',
) {
  const listeners: Record<string, (event: unknown) => void> = {}
  const showNotification = vi.fn()
  const openWindow = vi.fn()
  const worker = {
    registration: { showNotification },
    clients: { matchAll: async () => pages, openWindow },
    addEventListener: (name: string, listener: (event: unknown) => void) => (listeners[name] = listener),
  }
  const location = { href: `${ADDRESS}firebase-messaging-sw.js` }
  // The parameters hide any globals of the same names, so the script finds the fake worker as
  // `self` and registers its listeners there. They must be registered before an event is raised.
  new Function('self', 'location', await workerScript(clientAddress))(worker, location)

  const raise = async (name: string, event: object) => {
    let work: Promise<unknown> | undefined
    // Keeps the promise that the listener passes to `waitUntil`, so that the mocks are checked
    // after its work is done.
    listeners[name]!({ ...event, waitUntil: (promise: Promise<unknown>) => (work = promise) })
    await work
  }
  return {
    showNotification,
    openWindow,
    message: (notification?: object) => raise('push', { data: { json: () => ({ notification }) } }),
    click: () => raise('notificationclick', { notification: { close: () => {} } }),
  }
}

test('shows a message once, and only if the client is not visible', async () => {
  const message = { title: 'Ticket', body: 'A new ticket' }
  const away = await startWorker([{ url: ADDRESS, visibilityState: 'hidden' }])
  await away.message(message)
  // A push without a notification must show nothing: the expected calls hold just the first
  // message.
  await away.message(undefined)
  expect(away.showNotification.mock.calls).toEqual([['Ticket', { body: 'A new ticket', icon: '/fav.png' }]])

  const looking = await startWorker([{ url: ADDRESS, visibilityState: 'visible' }])
  await looking.message(message)
  expect(looking.showNotification).not.toHaveBeenCalled()
})

// The first setting is relative and is resolved against the worker's location. The second lacks
// the final slash that the opened address has.
test.each([
  ['/', ADDRESS],
  ['https://app.example.com', 'https://app.example.com/'],
])('with the address "%s", a click on a message leads to %s', async (setting, address) => {
  const closed = await startWorker([], setting)
  await closed.click()
  expect(closed.openWindow).toHaveBeenCalledWith(address)

  const focus = vi.fn()
  // The open page is at a path below the client's address, which must be enough for the click to
  // focus it.
  const open = await startWorker([{ url: `${address}show_list`, visibilityState: 'hidden', focus }], setting)
  await open.click()
  expect(focus).toHaveBeenCalled()
  expect(open.openWindow).not.toHaveBeenCalled()
})
