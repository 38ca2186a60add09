import { createApp, h, type Component } from 'vue'
import { sharedDialogs } from '@/frame/dialogs/shared-dialogs'
import { unlockForms } from '@/kit/forms/leaving'
import { createLook } from '@/kit/look/look'
import { afterThisTest } from './cleanup'
import { Person } from './person'

/** Mounts a single component. Its properties are calculated again whenever the data they use changes. */
export function mount(component: object, properties: () => object, slots?: Record<string, unknown>): Person {
  // Forms stay locked if an earlier test saved one and ended before the next page had loaded.
  unlockForms()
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
