const CONTROL =
  'button, a, label, summary, input, select, textarea, [tabindex="0"], [role="option"], .v-list-item'
const STATES = ['aria-expanded', 'aria-pressed', 'aria-selected', 'aria-checked']

interface Pressed {
  control: Element | null
  /** What the control says and shows. */
  look: string
}

/** Returns the control under the mouse. Of a field, the pressed icon counts as well. */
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
  return {
    control,
    look: [control.textContent, control.ariaLabel, icon?.ariaLabel, tick, ...states].join('\n'),
  }
}

const isForText = (target: Element) =>
  target.matches('textarea, input:not([type="checkbox"], [type="radio"], [readonly])')

/**
 * Makes a double-click do what one click does. Its second click is ignored if the first one has changed the
 * control under the mouse, or if something else is there by now, such as the "Yes" of a question.
 */
export function ignoreSecondClicks() {
  let last: Pressed = { control: null, look: '' }
  let isIgnored = false

  function stop(event: Event) {
    event.stopImmediatePropagation()
    event.preventDefault()
  }

  // This is decided before the click, because a checkbox changes before its click is reported.
  window.addEventListener(
    'mousedown',
    (event) => {
      const target = event.target as Element
      const pressed = pressedBy(target)
      const isSame = pressed.control === last.control && pressed.look === last.look
      last = pressed
      isIgnored = event.detail > 1 && !isSame && !isForText(target)
      if (isIgnored) stop(event)
    },
    true,
  )
  window.addEventListener(
    'click',
    (event) => {
      if (isIgnored && event.detail > 1) stop(event)
    },
    true,
  )
}
