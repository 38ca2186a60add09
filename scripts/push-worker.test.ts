import { expect, test, vi } from 'vitest'
import { workerScript } from './push-worker'

const ADDRESS = 'https://app.example.com'

/** Runs the built script as a browser would, and returns functions that trigger its two events. */
async function startWorker(pages: { url: string; visibilityState: string; focus?: () => void }[]) {
  const listeners: Record<string, (event: unknown) => void> = {}
  const showNotification = vi.fn()
  const openWindow = vi.fn()
  const worker = {
    registration: { showNotification },
    clients: { matchAll: async () => pages, openWindow },
    addEventListener: (name: string, listener: (event: unknown) => void) => (listeners[name] = listener),
  }
  new Function('self', await workerScript(ADDRESS))(worker)

  const raise = async (name: string, event: object) => {
    let work: Promise<unknown> | undefined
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
  await away.message(undefined)
  expect(away.showNotification.mock.calls).toEqual([['Ticket', { body: 'A new ticket', icon: '/fav.png' }]])

  const looking = await startWorker([{ url: ADDRESS, visibilityState: 'visible' }])
  await looking.message(message)
  expect(looking.showNotification).not.toHaveBeenCalled()
})

test('a click on a message leads to the client', async () => {
  const closed = await startWorker([])
  await closed.click()
  expect(closed.openWindow).toHaveBeenCalledWith(ADDRESS)

  const focus = vi.fn()
  const open = await startWorker([{ url: `${ADDRESS}/show_list`, visibilityState: 'hidden', focus }])
  await open.click()
  expect(focus).toHaveBeenCalled()
  expect(open.openWindow).not.toHaveBeenCalled()
})
