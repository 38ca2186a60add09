import { shallowRef, watch } from 'vue'

/** What had the focus when a dialog opened. Given to the dialog as its `activator`, it gets the focus back. */
export function useOpener(isOpen: () => boolean) {
  const opener = shallowRef<Element>()
  watch(
    isOpen,
    (open) => {
      const focused = document.activeElement
      if (open) opener.value = focused && focused !== document.body ? lasting(focused) : undefined
    },
    { flush: 'sync' },
  )
  return opener
}

/** An entry of a menu goes with it; the button that opened the menu stays. */
function lasting(element: Element): Element {
  const menu = element.closest('.v-menu')?.id
  return (menu && document.querySelector(`[aria-controls="${CSS.escape(menu)}"]`)) || element
}
