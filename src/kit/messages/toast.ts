import { computed, shallowReactive } from 'vue'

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

/** All messages, the newest first. Only the four oldest are in view; the others wait. */
export const toasts = shallowReactive<Toast[]>([])
export const toastsInView = computed(() => toasts.slice(-MOST_AT_ONCE))

let lastId = 0
/** The newest message at the time of the user's last action. */
let lastSeen = 0
export const noteUserAction = () => (lastSeen = lastId)

/**
 * Shows a message. Errors, and messages with an action, stay until the user closes or answers them. An error
 * also disappears when something succeeds that the user has done since.
 */
export function global_push_toast(type: ToastType, message: string, action?: ToastAction): Toast {
  const isSaid = (toast: Toast) => toast.type === type && toast.message === message && !toast.action
  if (!action) dropToast(toasts.find(isSaid))
  // The oldest message makes room, but never one with an action. If all have one, the new message waits.
  if (toasts.length >= MOST_AT_ONCE) dropToast(toastsInView.value.findLast((toast) => !toast.action))
  if (type === 'success') dropSettledErrors()
  const toast = { id: ++lastId, type, message, action }
  toasts.unshift(toast)
  return toast
}

/** Removes old errors after a success that is shown elsewhere, such as in a dialog. */
export function dropSettledErrors() {
  const settled = toasts.filter(({ id, type, action }) => type === 'error' && !action && id <= lastSeen)
  settled.forEach(dropToast)
}

/** Shows the errors of one form. A new error replaces the last one, and the next attempt removes it. */
export function formErrors() {
  let last = ''
  const takeBack = () =>
    dropToast(toasts.find(({ type, message, action }) => type === 'error' && message === last && !action))
  return {
    takeBack,
    tell(message: string) {
      takeBack()
      last = message
      global_push_toast('error', message)
    },
  }
}

export function dropToast(toast: Toast | undefined) {
  const position = toasts.findIndex(({ id }) => id === toast?.id)
  if (position >= 0) toasts.splice(position, 1)
}
