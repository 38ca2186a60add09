import { CONTROL, isSecondClick } from './second-clicks'

const isInside = ({ clientX: x, clientY: y }: MouseEvent, { left, right, top, bottom }: DOMRect) =>
  x >= left && x <= right && y >= top && y <= bottom

/**
 * Lets a click count if its control moves away from under the mouse. Pressing the control leaves a field,
 * whose message may then appear or disappear above it.
 */
export function followMovedControls() {
  let pressed: { control: HTMLElement; box: DOMRect } | null = null

  window.addEventListener(
    'mousedown',
    ({ target }) => {
      const control = (target as Element).closest<HTMLElement>(`.v-field, ${CONTROL}`)
      pressed = control && { control, box: control.getBoundingClientRect() }
    },
    true,
  )
  // The browser sends such a click to an element around the control.
  window.addEventListener(
    'click',
    (event) => {
      const { control, box } = pressed ?? {}
      pressed = null
      if (!control || !box || control.contains(event.target as Element)) return
      const hasMoved = control.isConnected && control.getBoundingClientRect().top !== box.top
      // The second click of a double-click would be sent on as a first one, and submit a form again.
      if (!hasMoved || !isInside(event, box) || isSecondClick(event)) return
      event.stopImmediatePropagation()
      event.preventDefault()
      // `click()` has a `detail` of 0, like the press of a key.
      if (!control.matches(':disabled'))
        control.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1 }))
    },
    true,
  )
}
