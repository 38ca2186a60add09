import { createApp } from 'vue'
import { noteUserAction, toasts } from './toast'
import ToastStack from './ToastStack.vue'

const DEEDS = ['pointerdown', 'keydown']

/**
 * Puts the stack beside the client, so that messages outlive the screen that gave them. Answers how to take it
 * away again.
 */
export function mountToasts() {
  const place = document.body.appendChild(document.createElement('div'))
  const stack = createApp(ToastStack)
  stack.mount(place)
  DEEDS.forEach((deed) => window.addEventListener(deed, noteUserAction, true))
  return () => {
    DEEDS.forEach((deed) => window.removeEventListener(deed, noteUserAction, true))
    toasts.splice(0)
    stack.unmount()
    place.remove()
  }
}
