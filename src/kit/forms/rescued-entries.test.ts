/*
 * Checks when `rescueEntries` hands back what an earlier form held. `open` runs it in an effect
 * scope in place of a component, `turn` hides or shows the page, and the form then ends with its
 * clean-up or, as after a discard, without it. Browser storage carries the entries from one opened
 * form to the next, so the order of steps matters.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { rescueEntries } from './rescued-entries'

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  localStorage.clear()
  sessionStorage.clear()
})

const usePhone = () => vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(5)

function turn(visibility: DocumentVisibilityState) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility)
  document.dispatchEvent(new Event('visibilitychange'))
}

/** Opens a form for a ticket. */
function open(entries?: object) {
  const form = effectScope()
  const { lost } = form.run(() => rescueEntries('user 1 ticket 7', () => entries))!
  return {
    lost,
    close: () => form.stop(),
    /** Ends the form as if a phone had discarded the page, which runs no more code: the saved entries stay. */
    discard() {
      // Copied before the scope stops, because stopping it deletes the saved entries.
      const stored = Object.entries({ ...localStorage })
      form.stop()
      for (const [key, value] of stored) localStorage.setItem(key, String(value))
    },
  }
}

test('finds entries only if the page was discarded while it was hidden', () => {
  usePhone()
  vi.useFakeTimers({ now: new Date(2026, 11, 30, 14, 5), toFake: ['Date'] })
  const typed = { comment: 'Rope replaced' }
  const first = open(typed)
  expect(first.lost).toBeUndefined()
  turn('hidden')
  first.discard()
  const second = open(typed)
  expect(second.lost).toEqual({ note: 'Restored from 14:05, not saved yet', entries: typed })

  turn('hidden')
  turn('visible')
  second.discard()
  const third = open(typed)
  expect(third.lost).toBeUndefined()

  turn('hidden')
  third.discard()
  // From 14:05 to 9:00 is 18 full hours, over the limit of 12.
  vi.setSystemTime(new Date(2026, 11, 31, 9, 0))
  const fourth = open(typed)
  expect(fourth.lost).toBeUndefined()

  turn('hidden')
  fourth.close()
  expect(open(typed).lost).toBeUndefined()
})

test('restores entries on a computer after a reload, but not in a second tab', () => {
  const typed = { comment: 'Rope replaced' }
  open(typed)
  turn('hidden')
  const ofTab = { ...sessionStorage }
  // Another tab has its own `sessionStorage`, so an empty one imitates it. Putting the copy back
  // imitates the reloaded first tab.
  sessionStorage.clear()
  expect(open().lost).toBeUndefined()
  Object.assign(sessionStorage, ofTab)
  expect(open().lost?.entries).toEqual(typed)
})
