/** How long letters typed on a button keep Enter and Space from pressing it, in milliseconds. */
const TYPING = 2000
/** How soon a key can press another button, in milliseconds. */
const APART = 300

const BUTTON = 'button, a'
/** Matches menus and lists, where a letter leads to an entry. */
const LIST = '[role="menu"], [role="listbox"], .v-list'

const isLetter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  /^[\p{L}\p{N}]$/u.test(key) && !ctrlKey && !metaKey && !altKey

/**
 * Keeps keys that were meant for a field from pressing buttons and links. Users who do not look at the screen may
 * type a name on a button, or hold Enter down until it also answers the question that follows.
 */
export function ignoreStrayKeys() {
  /** The button on which a letter was typed last. */
  let typed: { on: EventTarget | null; at: number } = { on: null, at: 0 }
  /** The last press of Enter or Space. */
  let key: { on: EventTarget | null; at: number; isHeld: boolean } = { on: null, at: 0, isHeld: false }
  /** The button that was pressed last, if no other key has followed. */
  let pressed: { button: Element; at: number } | null = null

  window.addEventListener(
    'keydown',
    (event) => {
      const { target, timeStamp: at, repeat } = event
      if (event.key === 'Enter') key = { on: target, at, isHeld: repeat }
      // Space presses a button when it is released.
      else if (event.key === ' ') key = repeat ? key : { on: target, at, isHeld: false }
      else pressed = null
      if (isLetter(event) && (target as Element).matches(BUTTON) && !(target as Element).closest(LIST))
        typed = { on: target, at }
    },
    true,
  )
  window.addEventListener('keyup', () => (key.isHeld = false), true)

  const isStray = (button: Element) =>
    key.isHeld ||
    (typed.on === key.on && key.at - typed.at < TYPING) ||
    (pressed !== null && pressed.button !== button && key.at - pressed.at < APART)

  window.addEventListener(
    'click',
    (event) => {
      const button = (event.target as Element).closest(BUTTON)
      // Only keys send trusted clicks without a count.
      if (!button || event.detail || !event.isTrusted) return
      if (isStray(button)) {
        event.preventDefault()
        event.stopImmediatePropagation()
      } else pressed = { button, at: event.timeStamp }
    },
    true,
  )
}
