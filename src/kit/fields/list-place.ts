import { shallowRef, watch, type Ref } from 'vue'

/**
 * Keeps an open list above or below its field, and above the keyboard of a phone. Returns the props of the menu.
 */
export function useListPlace(field: Readonly<Ref<{ $el: Element } | null>>, open: Readonly<Ref<boolean>>) {
  const place = shallowRef<{ maxHeight?: number; location?: 'top' | 'bottom' }>({})

  function measure() {
    const { offsetTop, height } = visualViewport!
    const end = offsetTop + height
    // There is always this much room either above or below the field.
    const maxHeight = Math.min(310, height / 2 - 36)
    const hasKeyboard = end < document.documentElement.clientHeight
    const isCovered = hasKeyboard && field.value!.$el.getBoundingClientRect().bottom + maxHeight > end
    place.value = { maxHeight, location: isCovered ? 'top' : 'bottom' }
  }

  watch(open, (isOpen, _, onCleanup) => {
    if (!isOpen || !window.visualViewport) return
    measure()
    visualViewport!.addEventListener('resize', measure)
    onCleanup(() => visualViewport!.removeEventListener('resize', measure))
  })

  return place
}

/** Moves an open list or calendar with its field when a message above appears or disappears. */
export function followFields() {
  document.addEventListener('transitionend', ({ target }) => {
    const isMessage = target instanceof Element && target.matches('.v-input__details')
    // Vuetify only moves open menus when something scrolls.
    if (isMessage) window.visualViewport?.dispatchEvent(new Event('scroll'))
  })
}
