/**
 * Returns the focus to a `v-select` when its list closes after a choice. Vuetify doesn't do this in dialogs, so
 * Tab would go to the first button of the dialog.
 */
export function keepSelectFocus() {
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    const list = (target as Element).closest<HTMLElement>('.v-select__content')
    // Closing makes the list inert. After a click elsewhere, the focus has already moved.
    if (relatedTarget || !list?.inert) return
    const menu = list.closest('[id]')
    document.querySelector<HTMLElement>(`input[aria-controls="${menu?.id}"]`)?.focus({ preventScroll: true })
  })
}

/** Ignores Enter right after typing in a `v-select`. It would open the list, though an entry has been chosen. */
export function keepSelectClosed() {
  let typedIn: EventTarget | null = null
  document.addEventListener(
    'keydown',
    (event) => {
      const { key, target, ctrlKey, metaKey } = event
      if (key === 'Enter' && target === typedIn) {
        event.preventDefault()
        event.stopPropagation()
      }
      const isTyped = key.trim().length === 1 && !ctrlKey && !metaKey
      typedIn = isTyped && (target as Element).closest?.('.v-select--single') ? target : null
    },
    true,
  )
}
