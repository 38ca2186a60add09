import { nextTick } from 'vue'

const LISTS = ':is(.v-select__content, .v-autocomplete__content, .v-combobox__content)'

/** Returns the field that a list belongs to. */
const fieldOf = (list: Element | null) =>
  document.querySelector<HTMLInputElement>(`input[aria-controls="${list?.closest('[id]')?.id}"]`)

/**
 * Returns the focus to a field when its list closes. Vuetify doesn't do this in dialogs, so Tab would go to
 * the first button of the dialog.
 */
export function keepSelectFocus() {
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    const list = (target as Element).closest<HTMLElement>(LISTS)
    // Closing makes the list inert. After a click elsewhere, the focus has already moved.
    if (relatedTarget || !list?.inert) return
    fieldOf(list)?.focus({ preventScroll: true })
  })
}

const MOVES = ['ArrowDown', 'ArrowUp', 'PageDown', 'PageUp', 'Home', 'End']

function stop(event: Event) {
  event.preventDefault()
  event.stopImmediatePropagation()
}

function clearSearch(field: HTMLInputElement) {
  field.value = ''
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * Makes Tab and Space choose the entry that the arrow keys have reached. Vuetify's Tab chooses the first
 * entry found, or none, and its Space is added to the search. If several entries can be chosen, Tab only
 * ticks one after a search. Enter and Tab never untick an entry.
 */
export function chooseMarkedEntry() {
  /** Whether the last key moved through the list. Alt with an arrow key only opens it. */
  let hasMoved = false

  /**
   * Chooses the entry if the user has just moved to it. Then passes Tab to the field, to continue from there.
   */
  async function leave(event: KeyboardEvent, entry: HTMLElement, field: HTMLInputElement) {
    event.stopImmediatePropagation()
    const isSingle = entry.matches(':not([aria-multiselectable="true"]) > *')
    if (hasMoved && (isSingle || (field.value && entry.getAttribute('aria-selected') !== 'true')))
      entry.click()
    // Otherwise Tab would tick the first entry found.
    else if (field.value && !isSingle) clearSearch(field)
    // The field only receives the choice in the next tick.
    await nextTick()
    field.focus()
    const { key, shiftKey } = event
    const passedOn = new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true })
    if (!field.dispatchEvent(passedOn)) event.preventDefault()
  }

  document.addEventListener(
    'keydown',
    (event) => {
      const { key, target, altKey } = event
      const entry = (target as Element).closest?.<HTMLElement>(`${LISTS} [aria-posinset]`)
      const field = entry && fieldOf(entry)
      if (entry && field) {
        const isTicked = entry.matches('[aria-multiselectable="true"] > [aria-selected="true"]')
        if (key === 'Tab') void leave(event, entry, field)
        else if (key === ' ' && !entry.closest('.v-select__content')) {
          stop(event)
          entry.click()
        } else if (key === 'Enter' && isTicked) {
          stop(event)
          if (field.value) clearSearch(field)
        }
      }
      if (key !== 'Shift') hasMoved = MOVES.includes(key) && !altKey
    },
    true,
  )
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
