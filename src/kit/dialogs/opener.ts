import { nextTick, onBeforeUnmount, shallowRef, watch } from 'vue'
import { focusNextRow } from '../lists/row-focus'

/** Returns the element that had the focus when a dialog opened, to be used as the dialog's `activator`. */
export function useOpener(isOpen: () => boolean) {
  const opener = shallowRef<Element>()
  watch(
    isOpen,
    async (open) => {
      const focused = document.activeElement
      if (open) opener.value = focused && focused !== document.body ? lasting(focused) : undefined
      else {
        await nextTick()
        // The row of the opener may have been removed in the meantime.
        focusNextRow(opener.value)
      }
    },
    { flush: 'sync', immediate: true },
  )
  // The host may remove its dialog instead of closing it.
  onBeforeUnmount(async () => {
    const { value: element } = opener
    if (!isOpen() || !(element instanceof HTMLElement)) return
    await nextTick()
    if (document.activeElement !== document.body) return
    element.focus()
    focusNextRow(element)
  })
  return opener
}

/** Returns the button that opened the menu if the element is in one, because the menu disappears. */
function lasting(element: Element): Element {
  const menu = element.closest('.v-menu')?.id
  return (menu && document.querySelector(`[aria-controls="${CSS.escape(menu)}"]`)) || element
}
