/** How far apart the two presses of a double-click can be, in pixels. */
const NEAR = 20

/** Where the last press was, and whether it was too far from the one before to belong to a double-click. */
let press = { x: 0, y: 0, isApart: false }

/**
 * Whether a click is the second one of a double-click. Controls that look the same after the first one have
 * to ignore it themselves, such as "Remove" when the next row moves up. Android also counts quick taps on
 * neighbours as one series, so the distance between the presses decides.
 */
export const isSecondClick = ({ detail }: UIEvent) => detail > 1 && !press.isApart

const blockSecondClick = (event: MouseEvent) => isSecondClick(event) && event.preventDefault()

/**
 * Listeners for the button that submits a form. The second click of a double-click would save again, answer a
 * question that follows, or take the focus from a field with an error.
 */
export const submitsOnce = { mousedown: blockSecondClick, click: blockSecondClick }

export const CONTROL = [
  'button, a, label, summary, input, select, textarea, [tabindex="0"], [role="option"], .v-list-item',
  // The face of a clock shows the minutes once an hour has been chosen, so a double-click would choose a minute, too.
  '.v-time-picker-clock',
].join()
const STATES = ['aria-expanded', 'aria-pressed', 'aria-selected', 'aria-checked']

interface Pressed {
  control: Element | null
  /** Its text, name and state. If they change, the next click would do something else. */
  look: string
}

/** Returns the pressed control. In a field, the look of a pressed icon counts too. */
function pressedBy(target: Element): Pressed {
  const field = target.closest('.v-field')
  const control = field ?? target.closest(CONTROL)
  if (!control) return { control, look: '' }
  const icon = field && target.closest('[aria-label]')
  const input = control instanceof HTMLLabelElement ? control.control : control.querySelector('input')
  const box = control instanceof HTMLInputElement ? control : input
  const states = STATES.map(
    (state) => control.getAttribute(state) ?? control.querySelector(`[${state}]`)?.getAttribute(state),
  )
  const tick = box instanceof HTMLInputElement && box.checked
  // The month and the year of a calendar open a list, and close it again.
  const calendar = target.closest('.v-date-picker')?.className
  return {
    control,
    look: [control.textContent, nameOf(control), nameOf(icon), tick, calendar, ...states].join('\n'),
  }
}

const nameOf = (element: Element | null) => element?.getAttribute('aria-label')

const isForText = (target: Element) =>
  target.matches('textarea, input:not([type="checkbox"], [type="radio"], [readonly])')

/**
 * Makes a double-click do what one click does. Ignores its second click if the first one has changed the
 * control under the mouse, or has put something else there, such as the "Yes" of a question.
 */
export function ignoreSecondClicks() {
  let last: Pressed = { control: null, look: '' }
  let isIgnored = false

  function stop(event: Event) {
    event.stopImmediatePropagation()
    event.preventDefault()
  }

  // Decided on `mousedown`, because a checkbox has already changed when its `click` arrives.
  window.addEventListener(
    'mousedown',
    (event) => {
      const { clientX: x, clientY: y } = event
      press = { x, y, isApart: Math.hypot(x - press.x, y - press.y) > NEAR }
      const target = event.target as Element
      const pressed = pressedBy(target)
      const isSameControl = pressed.control === last.control
      const hasChanged = pressed.look !== last.look
      last = pressed
      // In a text field, the second click selects a word, even if the first one has opened a list.
      const isMeant = isSameControl && (!hasChanged || isForText(target))
      isIgnored = isSecondClick(event) && !isMeant
      if (isIgnored) stop(event)
    },
    true,
  )
  window.addEventListener(
    'click',
    (event) => {
      if (isIgnored && isSecondClick(event)) stop(event)
    },
    true,
  )
}
