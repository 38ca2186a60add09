/*
 * Sends a press to a button and the click that follows to the page body, then counts the clicks
 * that the listeners pass on to the button.
 */
import { expect, test, vi } from 'vitest'
import { followMovedControls } from './moved-clicks'

followMovedControls()

test.each([
  { deed: 'a click', y: 110, detail: 1, counts: true },
  { deed: 'the second click of a double-click', y: 110, detail: 2, counts: false },
  { deed: 'a press that ends outside the button', y: 160, detail: 1, counts: false },
])('after the page has moved a pressed button, $deed counts: $counts', ({ y, detail, counts }) => {
  const button = document.createElement('button')
  document.body.replaceChildren(button)
  const onClick = vi.fn()
  button.addEventListener('click', onClick)
  const box = vi.spyOn(button, 'getBoundingClientRect')

  // This box ends at 136 and the later one starts at 140, so 160 hits only the moved button.
  box.mockReturnValue(new DOMRect(0, 100, 80, 36))
  button.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, detail }))
  box.mockReturnValue(new DOMRect(0, 140, 80, 36))
  document.body.dispatchEvent(new MouseEvent('click', { bubbles: true, detail, clientX: 40, clientY: y }))

  expect(onClick).toHaveBeenCalledTimes(counts ? 1 : 0)
})
