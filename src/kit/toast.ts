import { createApp, shallowReactive } from 'vue'
import ToastStack from './ToastStack.vue'

export type ToastType = 'success' | 'error' | 'info' | 'warning'

export interface Toast {
  id: number
  type: ToastType
  message: string
}

const MOST_AT_ONCE = 4

/** The messages in view, the newest first. */
export const toasts = shallowReactive<Toast[]>([])

let lastId = 0

export function global_push_toast(type: ToastType, message: string) {
  toasts.unshift({ id: ++lastId, type, message })
  toasts.splice(MOST_AT_ONCE)
}

export function closeToast(id: number) {
  const position = toasts.findIndex((toast) => toast.id === id)
  if (position >= 0) toasts.splice(position, 1)
}

/** Puts the stack beside the client, so that messages outlive the screen that gave them. */
export function mountToasts() {
  const place = document.body.appendChild(document.createElement('div'))
  createApp(ToastStack).mount(place)
}
