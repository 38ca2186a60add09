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

/** How long after a letter a space still belongs to the typed name, in milliseconds. */
const TYPING = 1000

/** Lets names with a space be typed in the open list of a `v-select`, where a space would choose an entry. */
export function keepSpacesInNames() {
  let typedAt = -TYPING
  document.addEventListener(
    'keydown',
    (event) => {
      const { key, target, timeStamp, ctrlKey, metaKey } = event
      const list = (target as Element).closest?.('.v-select__content [aria-multiselectable="false"]')
      if (!list || key === 'Shift') return
      if (key !== ' ') {
        typedAt = key.length === 1 && !ctrlKey && !metaKey ? timeStamp : -TYPING
      } else if (target !== list && timeStamp - typedAt < TYPING) {
        event.preventDefault()
        event.stopPropagation()
        // On the list itself, a space continues the search. On an entry, it would choose that entry.
        list.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
      }
    },
    true,
  )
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
