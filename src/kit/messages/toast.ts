import { createApp, shallowReactive } from 'vue'
import ToastStack from './ToastStack.vue'

type ToastType = 'success' | 'error' | 'info' | 'warning'

/** What the user can do about a message. */
interface ToastAction {
  name: string
  run: () => void
}

export interface Toast {
  id: number
  type: ToastType
  message: string
  action?: ToastAction
}

const MOST_AT_ONCE = 4

/** The messages in view, the newest first. */
export const toasts = shallowReactive<Toast[]>([])

let lastId = 0

/** Tells the user something. A message with an action stays until it is answered or closed. */
export function global_push_toast(type: ToastType, message: string, action?: ToastAction) {
  toasts.unshift({ id: ++lastId, type, message, action })
  toasts.splice(MOST_AT_ONCE)
}

export function closeToast(id: number) {
  const position = toasts.findIndex((toast) => toast.id === id)
  if (position >= 0) toasts.splice(position, 1)
}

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
