/*
 * Mounts three rows that write each new order back to reactive state, then swipes from the first
 * handle twice, under fake timers. A rest of 100 ms must leave scrolling and order alone, one of
 * 400 ms must block scrolling and move the row.
 */
import { expect, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import { afterThisTest } from '../../../test/cleanup'
import { mount } from '../../../test/mount'
import OrderedRows from './OrderedRows.vue'

type Row = { name: string }

test('lets a finger scroll past the handles, and drags a row only after it has rested', () => {
  vi.useFakeTimers()
  const height = vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(40)
  afterThisTest(() => {
    vi.useRealTimers()
    height.mockRestore()
  })
  const state = reactive({ rows: [{ name: 'Doors' }, { name: 'Brakes' }, { name: 'Ropes' }] })
  mount(
    OrderedRows<Row>,
    () => ({
      modelValue: state.rows,
      'onUpdate:modelValue': (rows: Row[]) => (state.rows = rows),
      keyOf: ({ name }: Row) => name,
      nameOf: ({ name }: Row) => name,
    }),
    { default: ({ handle }: { handle: object }) => h('button', handle) },
  )

  /** Moves a finger from the first handle down, and returns whether the page may scroll in the meantime. */
  function swipe(rest: number) {
    const handle = document.querySelector('li button')!
    handle.dispatchEvent(new PointerEvent('pointerdown', { pointerType: 'touch', bubbles: true }))
    vi.advanceTimersByTime(rest)
    // The press has no `clientY`, so it counts as 0 and the finger travels 30. With heights mocked
    // as 40, the test expects this to move the row one place.
    window.dispatchEvent(new PointerEvent('pointermove', { clientY: 30 }))
    // Without `cancelable`, `defaultPrevented` would stay false and both swipes would seem to
    // allow scrolling.
    const touch = new Event('touchmove', { bubbles: true, cancelable: true })
    handle.dispatchEvent(touch)
    vi.advanceTimersByTime(1000)
    window.dispatchEvent(new PointerEvent('pointerup'))
    return !touch.defaultPrevented
  }
  const names = () => state.rows.map(({ name }) => name)
  expect(swipe(100)).toBe(true)
  expect(names()).toEqual(['Doors', 'Brakes', 'Ropes'])
  expect(swipe(400)).toBe(false)
  expect(names()).toEqual(['Brakes', 'Doors', 'Ropes'])
})
