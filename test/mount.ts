import { createApp, h, type Component } from 'vue'
import { sharedDialogs } from '@/frame/dialogs/shared-dialogs'
import { createLook } from '@/kit/look/look'
import { afterThisTest } from './cleanup'
import { Person } from './person'

/** One component alone on the page; its properties and listeners are worked out anew whenever they change. */
export function mount(component: object, properties: () => object, slots?: Record<string, unknown>): Person {
  const root = document.createElement('div')
  document.body.append(root)
  const app = createApp({ render: () => h(component as Component, properties(), slots) })
    .use(createLook())
    .use(sharedDialogs)
  app.mount(root)
  afterThisTest(() => {
    app.unmount()
    document.body.replaceChildren()
  })
  return new Person(document.body)
}
