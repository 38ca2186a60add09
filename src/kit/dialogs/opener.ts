import { nextTick, onBeforeUnmount, shallowRef, watch } from 'vue'
import { focusNextRow } from '../lists/row-focus'

/** What had the focus when a dialog opened. Given to the dialog as its `activator`, it gets the focus back. */
export function useOpener(isOpen: () => boolean) {
  const opener = shallowRef<Element>()
  watch(
    isOpen,
    async (open) => {
      const focused = document.activeElement
      if (open) opener.value = focused && focused !== document.body ? lasting(focused) : undefined
      else {
        await nextTick()
        // Its row can have gone while the dialog was open.
        focusNextRow(opener.value)
      }
    },
    { flush: 'sync', immediate: true },
  )
  // A host can take its dialog away instead of closing it.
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

/** An entry of a menu goes with it; the button that opened the menu stays. */
function lasting(element: Element): Element {
  const menu = element.closest('.v-menu')?.id
  return (menu && document.querySelector(`[aria-controls="${CSS.escape(menu)}"]`)) || element
}
