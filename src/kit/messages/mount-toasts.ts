import { createApp } from 'vue'
import { toasts } from './toast'
import ToastStack from './ToastStack.vue'

/**
 * Puts the stack beside the client, so that messages outlive the screen that gave them. Answers how to take it
 * away again.
 */
export function mountToasts() {
  const place = document.body.appendChild(document.createElement('div'))
  const stack = createApp(ToastStack)
  stack.mount(place)
  return () => {
    toasts.splice(0)
    stack.unmount()
    place.remove()
  }
}
