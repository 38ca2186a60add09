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
    // Vuetify marks a closing list as inert. After a click elsewhere, the focus has already moved.
    if (relatedTarget || !list?.inert) return
    fieldOf(list)?.focus({ preventScroll: true })
  })
}

/** Matches an open question or message. */
const QUESTION = '.v-overlay--active[role="alertdialog"]'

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
 * Makes Tab, F2 and Space choose the entry that the arrow keys have reached. Vuetify's Tab chooses the first
 * entry found, or none, and its Space is added to the search. If several entries can be chosen, Tab only
 * ticks one after a search. Enter and Tab never untick an entry.
 */
export function chooseMarkedEntry() {
  /** Whether the last key moved through the list. Alt with an arrow key only opens it. */
  let hasMoved = false

  /**
   * Chooses the entry if the user has just moved to it. Then passes the key to the field, to continue there.
   */
  async function leave(event: KeyboardEvent, entry: HTMLElement, field: HTMLInputElement) {
    event.stopImmediatePropagation()
    const isSingle = entry.matches(':not([aria-multiselectable="true"]) > *')
    const isMeant = hasMoved && !field.closest('[data-suggests]')
    if (isMeant && (isSingle || (field.value && entry.getAttribute('aria-selected') !== 'true')))
      entry.click()
    // Otherwise Tab would tick the first entry found.
    else if (field.value && !isSingle) clearSearch(field)
    // The field only receives the choice in the next tick.
    await nextTick()
    // A question that the choice has opened takes the focus itself.
    if (document.querySelector(QUESTION)) return event.preventDefault()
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
        if (key === 'Tab' || key === 'F2') void leave(event, entry, field)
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

/**
 * Keeps the focus on the main button of a question that Tab has opened by choosing an entry. Otherwise, the same
 * Tab would move on to the next button, such as "Leave". Runs before Vuetify's listener, which is on `document`.
 */
export function keepQuestionFocus() {
  document.body.addEventListener('keydown', (event) => {
    const question = event.key === 'Tab' && document.activeElement?.closest(QUESTION)
    if (question && !question.contains(event.target as Element)) stop(event)
  })
}

/** How long after a letter the next one still belongs to the same word, in milliseconds. */
const TYPING = 1000

/** Returns the input of the single-value `v-select` to which an element belongs, even one in its open list. */
function selectOf(element: Element) {
  const list = element.closest?.('.v-select__content [aria-multiselectable="false"]')
  return list ? fieldOf(list) : element.closest?.<HTMLElement>('.v-select--single input')
}

const isSameLetter = (word: string) => [...word].every((letter) => letter === word[0])

/**
 * Makes Vuetify look for the whole word. Vuetify adds `key.toLowerCase()` to the letters that it remembers.
 * If no entry begins with them, it calls `key.toLowerCase()` again and looks for that alone. So the first call
 * returns a text with which no entry begins, and the second one the word.
 */
function searchFor(word: string, event: KeyboardEvent) {
  const texts = ['\n', word]
  const key = Object.assign(new String(event.key), { toLowerCase: () => texts.shift() ?? word })
  Object.defineProperty(event, 'key', { value: key })
}

/**
 * Lets the user type the name of an entry in a `v-select`, as in the browser's own lists. Letters that fit no
 * entry change nothing, and Backspace removes the last letter. The same letter again leads to the next entry.
 */
export function followTypedWord() {
  let word = ''
  let typedAt = -TYPING
  let typedIn: Element | null = null
  /** Whether the last key was a letter, however long ago. */
  let hasTyped = false

  document.addEventListener(
    'keydown',
    (event) => {
      const { key, target, timeStamp, ctrlKey, metaKey, altKey } = event
      const select = selectOf(target as Element)
      if (!select || key === 'Shift') return
      const isLetter = key.length === 1 && !ctrlKey && !metaKey && !altKey
      if (timeStamp - typedAt > TYPING || select !== typedIn) word = ''
      const isAtEntry = hasTyped && select === typedIn && select.getAttribute('aria-expanded') === 'true'
      if (key === 'Backspace' && word) {
        // Vuetify would clear the field.
        stop(event)
        word = word.slice(0, -1)
      } else if (key === 'ArrowDown' && isAtEntry) {
        // The entry that was found already has the focus.
        stop(event)
        word = ''
      } else if (!isLetter || (key === ' ' && !word)) {
        word = ''
      } else {
        word += key.toLowerCase()
        if (key === ' ') event.preventDefault()
        if (word.length === 1 || !isSameLetter(word)) searchFor(word, event)
      }
      typedAt = timeStamp
      typedIn = select
      hasTyped = word !== ''
    },
    true,
  )
}

/** Keeps Enter from opening a `select` or `v-select` in which the user has just typed an entry. */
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
      typedIn = isTyped && (target as Element).closest?.('.v-select--single, select') ? target : null
    },
    true,
  )
}
