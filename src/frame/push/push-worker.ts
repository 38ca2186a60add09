// A service worker that shows push messages while no window of the client is visible, even if the client
// is closed. It is not bundled, so it cannot import anything.

/** The address of the client, inserted when the script is served or built. "/" means the origin of the script. */
declare const CLIENT_ADDRESS: string

{
  interface WorkerEvent {
    waitUntil(work: Promise<unknown>): void
  }
  interface PushMessageEvent extends WorkerEvent {
    data: { json(): { notification?: { title?: string; body?: string } } } | null
  }
  interface NotificationClickEvent extends WorkerEvent {
    notification: Notification
  }
  interface Page {
    url: string
    visibilityState: DocumentVisibilityState
    focus(): Promise<unknown>
  }
  interface PushWorker {
    registration: ServiceWorkerRegistration
    clients: {
      matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<Page[]>
      openWindow(address: string): Promise<unknown>
    }
    addEventListener(name: 'push', listener: (event: PushMessageEvent) => void): void
    addEventListener(name: 'notificationclick', listener: (event: NotificationClickEvent) => void): void
  }

  const worker = self as unknown as PushWorker
  const openPages = () => worker.clients.matchAll({ type: 'window', includeUncontrolled: true })

  const show = async (event: PushMessageEvent) => {
    const message = event.data?.json().notification
    const pages = await openPages()
    if (!message?.title || pages.some((page) => page.visibilityState === 'visible')) return
    await worker.registration.showNotification(message.title, { body: message.body, icon: '/fav.png' })
  }

  const openClient = async () => {
    const pages = await openPages()
    const address = new URL(CLIENT_ADDRESS, location.href).href
    const open = pages.find((page) => page.url.startsWith(address))
    await (open ? open.focus() : worker.clients.openWindow(address))
  }

  worker.addEventListener('push', (event) => event.waitUntil(show(event)))
  worker.addEventListener('notificationclick', (event) => {
    event.notification.close()
    event.waitUntil(openClient())
  })
}
