import { inject, onBeforeUnmount, provide, shallowRef, type InjectionKey, type ShallowRef } from 'vue'

interface CancelHandler {
  cancel: () => void
  isBusy: () => boolean
}

const CANCEL_HANDLER: InjectionKey<ShallowRef<CancelHandler | null>> = Symbol('cancel handler')

/** Returns how to cancel the form inside a dialog, or null as long as there is no form. */
export function useCancelHandler() {
  const handler = shallowRef<CancelHandler | null>(null)
  provide(CANCEL_HANDLER, handler)
  return handler
}

/** Sets what Escape and the browser's back button do in the dialog around a form: what its "Cancel" does. */
export function onDialogCancel(cancel: () => void, isBusy = () => false): void {
  const handler = inject(CANCEL_HANDLER, null)
  if (!handler) return
  const mine = { cancel, isBusy }
  handler.value = mine
  onBeforeUnmount(() => {
    if (handler.value === mine) handler.value = null
  })
}
