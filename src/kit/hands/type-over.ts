/** Matches codes, phone numbers, amounts, dates and times. Typing replaces each of them as a whole. */
const DIGITS = /^[\d\-+().,:/ ]+$/
const PICK = '.v-autocomplete--single, .v-combobox--single:not([data-suggests])'

/** Returns the input of the field in which an event happened, even if it hit an icon or the border. */
function fieldOf({ target }: Event): HTMLInputElement | null {
  const element = target as Element
  const field = element.matches?.('input') ? element : element.closest?.('.v-field')?.querySelector('input')
  return field instanceof HTMLInputElement ? field : null
}

/** Whether typing should replace the whole text of a field. */
const isOneValue = (field: HTMLInputElement) =>
  !field.readOnly &&
  field.inputMode !== 'none' &&
  (field.type === 'password' || DIGITS.test(field.value) || field.closest(PICK) !== null)

/** Whether a field holds zero, which users replace rather than extend. */
const isZero = ({ value }: HTMLInputElement) => /^0(\.0+)?$/.test(value)

/** How far the mouse may move during a click, in pixels. Replacing one marked digit would spoil an amount. */
const SHAKE = 12

const isWhole = ({ value, selectionStart, selectionEnd }: HTMLInputElement) =>
  value !== '' && selectionStart === 0 && selectionEnd === value.length

/**
 * Selects numbers, dates, passwords and chosen names when the user enters their field, so that typing replaces
 * them. Parts that the user has marked, and text that was typed to search a pick list, stay as they are.
 */
export function typeOver() {
  /** The field that the user has already clicked or typed into. The next click there places the cursor. */
  let entered: HTMLInputElement | null = null
  /** The text that was last typed. */
  let typed: { field: HTMLInputElement; text: string } | null = null
  /** The field that is being pressed, where, and whether its whole text was already selected. */
  let pressed: { field: HTMLInputElement | null; x: number; isWhole: boolean } | null = null

  const isTyped = (field: HTMLInputElement) => typed?.field === field && typed.text === field.value

  document.addEventListener('input', (event) => {
    const field = fieldOf(event)
    typed = field && { field, text: field.value }
  })

  document.addEventListener('focusin', (event) => {
    const field = fieldOf(event)
    // The user has left the field, so the next click there selects the whole text again.
    if (field !== entered) entered = null
    // The focus may still return from the menu of the same field.
    if (field !== typed?.field && !(event.target as Element).closest('.v-menu')) typed = null
    // The mouse cannot mark a part of a selected text, so a pressed field is only selected on `mouseup`.
    const isPressed = field === pressed?.field
    if (field && field === event.target && !isPressed && isOneValue(field) && !isTyped(field)) field.select()
  })

  document.addEventListener(
    'mousedown',
    (event) => {
      const field = fieldOf(event)
      pressed = { field, x: event.x, isWhole: field !== null && isWhole(field) }
    },
    true,
  )

  document.addEventListener('mouseup', (event) => {
    const { field = null, x = 0, isWhole: wasWhole } = pressed ?? {}
    pressed = null
    const isFirst = field !== entered || (field !== null && isZero(field))
    entered = field
    if (!field || field !== document.activeElement || !isOneValue(field)) return
    const isDragged = Math.abs(event.x - x) > SHAKE
    const isMarked = isDragged && field.selectionStart !== field.selectionEnd && !isWhole(field)
    if (event.detail === 2 || (isFirst && !isMarked)) {
      // Otherwise the browser places the cursor in a text that was already selected.
      if (wasWhole) event.preventDefault()
      field.select()
    }
  })

  /** Selects a name or a date that the user has just chosen from a list or a calendar. */
  function selectChosen() {
    requestAnimationFrame(() => {
      const field = document.activeElement
      if (!(field instanceof HTMLInputElement) || !isOneValue(field)) return
      const isChosen = field.closest(PICK) && field.getAttribute('aria-expanded') !== 'true'
      const isAtEnd = field.selectionStart === field.value.length
      if (isAtEnd && (isChosen || !isTyped(field))) field.select()
      // If the user changes their mind, the next click selects the name again.
      if (isChosen) entered = null
    })
  }
  document.addEventListener('click', (event) => fieldOf(event) || selectChosen())

  document.addEventListener(
    'keydown',
    (event) => {
      // After Enter, for example in a wrong password, the next click selects the whole text again.
      entered = event.key === 'Enter' ? null : fieldOf(event)
      // Text that is dragged away ends without `mouseup`.
      pressed = null
      if (event.key === 'Enter') selectChosen()
    },
    true,
  )
  // The Enter that closes a message is released in the field behind it, so only Tab counts here.
  document.addEventListener('keyup', (event) => event.key === 'Tab' && (entered = fieldOf(event)), true)
}
