import { createApp } from 'vue'
import { noteUserAction, toasts } from './toast'
import ToastStack from './ToastStack.vue'

const USER_EVENTS = ['pointerdown', 'keydown']

/**
 * Mounts the messages next to the client, so that they outlive the screen that has shown them. Returns a
 * function that removes them again.
 */
export function mountToasts() {
  const place = document.body.appendChild(document.createElement('div'))
  const stack = createApp(ToastStack)
  stack.mount(place)
  USER_EVENTS.forEach((event) => window.addEventListener(event, noteUserAction, true))
  return () => {
    USER_EVENTS.forEach((event) => window.removeEventListener(event, noteUserAction, true))
    toasts.splice(0)
    stack.unmount()
    place.remove()
  }
}
