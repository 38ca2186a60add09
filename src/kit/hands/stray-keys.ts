/** How long a button ignores Enter and Space after a letter was typed on it, in milliseconds. */
const TYPING = 2000
/** How long a key press on a button blocks other buttons, and Enter in fields, in milliseconds. */
const APART = 300

const BUTTON = 'button, a'
/** Matches menus and lists, where a letter leads to an entry. */
const LIST = '[role="menu"], [role="listbox"], .v-list'

const isButton = (target: EventTarget | null): target is Element =>
  target instanceof Element && target.matches(BUTTON)

/** Whether the user is in a field whose form does not contain the button. */
const isInOtherForm = (target: EventTarget | null, button: Element) =>
  target instanceof HTMLInputElement && target.form !== null && target.form !== button.closest('form')

const isLetter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  /^[\p{L}\p{N}]$/u.test(key) && !ctrlKey && !metaKey && !altKey

interface KeyPress {
  key: string
  on: EventTarget | null
  at: number
  isHeld: boolean
}

/**
 * Keeps Enter and Space from pressing buttons and links, or submitting forms, by mistake. Users who do not look at the
 * screen may type a name on a button. They may also hold Enter down until it answers the question that follows.
 */
export function ignoreStrayKeys() {
  /** The button on which a letter was typed last. */
  let typed: { on: EventTarget | null; at: number } | null = null
  /** The press of Enter or Space that has not ended yet. Clicks by screen readers come without one. */
  let press: KeyPress | null = null
  /** The button that a key pressed last, if no other key has followed. */
  let pressed: { button: Element; at: number } | null = null

  window.addEventListener(
    'keydown',
    (event) => {
      const { key, target, timeStamp: at, repeat } = event
      if (key === 'Enter') {
        const on = repeat && press ? press.on : target
        press = { key, on, at, isHeld: repeat }
        // The Enter that has opened a comment must not add lines to it.
        if (on !== target && target instanceof HTMLTextAreaElement) event.preventDefault()
        // The Enter that has opened a form must not submit it, nor must a second one right after it.
        const opener = repeat ? on : pressed && at - pressed.at < APART ? pressed.button : null
        if (isButton(opener) && isInOtherForm(target, opener)) {
          event.preventDefault()
          event.stopImmediatePropagation()
        }
      }
      // Space presses a button when it is released, however long it was held.
      else if (key === ' ') press = repeat && press ? press : { key, on: target, at, isHeld: false }
      else pressed = null
      if (isLetter(event) && isButton(target) && !(target as Element).closest(LIST))
        typed = { on: target, at }
    },
    true,
  )
  window.addEventListener(
    'keyup',
    ({ key }) => {
      const released = press
      // The click of Space follows after this event.
      if (key === released?.key) setTimeout(() => (press = press === released ? null : press))
    },
    true,
  )

  const isStray = (button: Element, { on, at, isHeld }: KeyPress) =>
    isHeld ||
    (typed?.on === on && at - typed.at < TYPING) ||
    (pressed !== null && pressed.button !== button && at - pressed.at < APART)

  window.addEventListener(
    'click',
    (event) => {
      const button = (event.target as Element).closest(BUTTON)
      // Clicks with a mouse have a count, and those by scripts are not trusted.
      if (!button || !press || event.detail || !event.isTrusted) return
      if (isStray(button, press)) {
        event.preventDefault()
        event.stopImmediatePropagation()
      } else pressed = { button, at: event.timeStamp }
    },
    true,
  )
}
