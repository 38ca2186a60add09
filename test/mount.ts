import { createApp, h, type Component } from 'vue'
import AlertPopup from '@/frame/dialogs/AlertPopup.vue'
import DeleteConfirmation from '@/frame/dialogs/DeleteConfirmation.vue'
import OverlayLoader from '@/frame/dialogs/OverlayLoader.vue'
import { createLook } from '@/kit/look'
import { afterThisTest } from './cleanup'
import { Person } from './person'

/** One component alone on the page; its properties and listeners are worked out anew whenever they change. */
export function mount(component: object, properties: () => object): Person {
  const root = document.createElement('div')
  document.body.append(root)
  const app = createApp({ render: () => h(component as Component, properties()) })
    .use(createLook())
    .component('AlertPopup', AlertPopup)
    .component('DeleteConfirmation', DeleteConfirmation)
    .component('OverlayLoader', OverlayLoader)
  app.mount(root)
  afterThisTest(() => {
    app.unmount()
    document.body.replaceChildren()
  })
  return new Person(document.body)
}
