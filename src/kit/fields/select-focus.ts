/**
 * Returns the focus to a `v-select` when its list closes after a choice. In dialogs, Vuetify does not: Tab
 * would then lead to the first button of the dialog, instead of the next field.
 */
export function keepSelectFocus() {
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    const list = (target as Element).closest<HTMLElement>('.v-select__content')
    // A list is inert once it closes. After a click elsewhere, the focus has left it before.
    if (relatedTarget || !list?.inert) return
    const menu = list.closest('[id]')
    document.querySelector<HTMLElement>(`input[aria-controls="${menu?.id}"]`)?.focus({ preventScroll: true })
  })
}

/** Keeps Enter from opening the list of a `v-select` after typing, which has already chosen the entry. */
export function keepSelectClosed() {
  let typedIn: EventTarget | null = null
  document.addEventListener(
    'keydown',
    (event) => {
      const { key, target } = event
      if (key === 'Enter' && target === typedIn) {
        event.preventDefault()
        event.stopPropagation()
      }
      const isTyped = key.trim().length === 1 && (target as Element).closest?.('.v-select--single')
      typedIn = isTyped ? target : null
    },
    true,
  )
}
