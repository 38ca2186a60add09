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

/** The messages, the newest first. Those beyond the four in view wait for a place. */
export const toasts = shallowReactive<Toast[]>([])
export const toastsInView = computed(() => toasts.slice(-MOST_AT_ONCE))

let lastId = 0
/** The newest message that stood there when the user last did something. */
let lastSeen = 0
export const noteUserAction = () => (lastSeen = lastId)

/**
 * Tells the user something. Errors, and messages with an action, stay until they are answered or closed; an error also goes
 * when its user has done something since that succeeded.
 */
export function global_push_toast(type: ToastType, message: string, action?: ToastAction): Toast {
  const isSaid = (toast: Toast) => toast.type === type && toast.message === message && !toast.action
  if (!action) dropToast(toasts.find(isSaid))
  // The oldest makes room, but none that offers a way out; where all do, the new one waits.
  if (toasts.length >= MOST_AT_ONCE) dropToast(toastsInView.value.findLast((toast) => !toast.action))
  if (type === 'success') dropSettledErrors()
  const toast = { id: ++lastId, type, message, action }
  toasts.unshift(toast)
  return toast
}

/** Takes errors back; for a success that is told elsewhere, such as in a dialog. */
export function dropSettledErrors() {
  const settled = toasts.filter(({ id, type, action }) => type === 'error' && !action && id <= lastSeen)
  settled.forEach(dropToast)
}

/** The errors of one form: a new one takes the place of the last, and another try takes it back. */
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
