import { nextTick, onBeforeUnmount, shallowRef, watch, type ShallowRef } from 'vue'
import { focusNextRow } from '../lists/row-focus'

type Opener = ShallowRef<Element | undefined>

/** The openers of all open dialogs, the topmost last. */
const openers: Opener[] = []

/** Called when a dialog closes. A message that has opened above it then returns the focus to its opener. */
function passOn(opener: Opener) {
  const place = openers.indexOf(opener)
  if (place < 0) return
  openers.splice(place, 1)
  const above = openers[place]
  if (above) above.value = opener.value
}

/** Returns the element that had the focus when a dialog opened, to be used as the dialog's `activator`. */
export function useOpener(isOpen: () => boolean) {
  const opener = shallowRef<Element>()
  watch(
    isOpen,
    async (open) => {
      const focused = document.activeElement
      if (open) {
        opener.value = focused && focused !== document.body ? lasting(focused) : undefined
        openers.push(opener)
      } else {
        passOn(opener)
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
    passOn(opener)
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
