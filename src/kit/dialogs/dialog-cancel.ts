import { inject, onBeforeUnmount, provide, shallowRef, type InjectionKey, type ShallowRef } from 'vue'

interface WayBack {
  cancel: () => void
  isBusy: () => boolean
}

const WAY_BACK: InjectionKey<ShallowRef<WayBack | null>> = Symbol('way back')

/** How the form inside a dialog is cancelled; null while there is none. */
export function useCancelHandler() {
  const wayBack = shallowRef<WayBack | null>(null)
  provide(WAY_BACK, wayBack)
  return wayBack
}

/** Has Escape and the browser's back, in the dialog around a form, do what its "Cancel" does. */
export function onDialogCancel(cancel: () => void, isBusy = () => false): void {
  const wayBack = inject(WAY_BACK, null)
  if (!wayBack) return
  const mine = { cancel, isBusy }
  wayBack.value = mine
  onBeforeUnmount(() => {
    if (wayBack.value === mine) wayBack.value = null
  })
}
