/*
 * Pushes messages through the real queue and looks at the part of it that is in view,
 * `toastsInView`. The queue sets no timer itself, so the tests on time and clicks depend on what
 * `mountToasts` puts on the page, under fake timers. `tell` pushes messages that may be dropped to
 * make room, and `offer` pushes ones with an action, which may not.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { mountToasts } from './mount-toasts'
import { global_push_toast, toastsInView } from './toast'

let takeAway: () => void

beforeEach(() => {
  // Comes before mounting, so that a timer started while mounting is already a fake one.
  vi.useFakeTimers()
  takeAway = mountToasts()
})
afterEach(() => {
  takeAway()
  vi.useRealTimers()
})

const messages = () => toastsInView.value.map(({ message }) => message)
const tell = (...texts: string[]) => texts.forEach((text) => global_push_toast('info', text))
const offer = (...texts: string[]) =>
  texts.forEach((text) => global_push_toast('error', text, { name: 'Try again', run() {} }))

test('shows at most four messages, the newest on top, and none of them twice', () => {
  tell('1', '2', '3', '4', '5')
  expect(messages()).toEqual(['5', '4', '3', '2'])
  // The old "3" goes first. That leaves three messages, so no other one has to make room.
  tell('3')
  expect(messages()).toEqual(['3', '5', '4', '2'])
})

test('keeps messages with an action in view, so that the next ones wait', async () => {
  offer('a', 'b', 'c')
  tell('1', '2')
  expect(messages()).toEqual(['2', 'c', 'b', 'a'])
  offer('d')
  // All four in view have an action now, so nothing is dropped: "3" and "4" wait in front of them
  // in `toasts`, outside the last four.
  tell('3', '4')
  expect(messages()).toEqual(['d', 'c', 'b', 'a'])

  // Vue renders later than the state changes, so the button of "d" is not on the page before this.
  await nextTick()
  document.querySelector<HTMLButtonElement>('.toast .action')?.click()
  expect(messages()).toEqual(['3', 'c', 'b', 'a'])
})

test('hides messages after some time, but keeps errors and messages with an action', async () => {
  const run = vi.fn()
  global_push_toast('error', 'not saved', { name: 'Try again', run })
  global_push_toast('error', 'failed')
  // The user has done nothing since "failed", so its id is above `lastSeen` and this success does
  // not remove it.
  global_push_toast('success', 'saved')
  await nextTick()

  vi.advanceTimersByTime(6_000)
  expect(messages()).toEqual(['failed', 'not saved'])
  vi.advanceTimersByTime(60_000)
  expect(messages()).toEqual(['failed', 'not saved'])

  document.querySelector<HTMLButtonElement>('.toast .action')?.click()
  expect(run).toHaveBeenCalledOnce()
  expect(messages()).toEqual(['failed'])
})

test('keeps messages while the user looks at another tab, and for the usual time after they return', async () => {
  const isHidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  global_push_toast('success', 'saved')
  await nextTick()
  vi.advanceTimersByTime(60_000)
  expect(messages()).toEqual(['saved'])

  // The document has to count as visible again before the event, for whatever reads
  // `document.hidden` in response to it.
  isHidden.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  vi.advanceTimersByTime(4_000)
  expect(messages()).toEqual(['saved'])
  vi.advanceTimersByTime(2_000)
  expect(messages()).toEqual([])
})

test('removes an error when a later action succeeds, but not when the same action partly succeeds', () => {
  global_push_toast('error', 'not linked')
  global_push_toast('success', 'added')
  expect(messages()).toEqual(['added', 'not linked'])

  offer('half-way')
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  // This error is newer than the key press, so its id is above `lastSeen` and it outlives the
  // success. "half-way" stays because it has an action.
  global_push_toast('error', 'shown since')
  global_push_toast('success', 'saved')
  expect(messages()).toEqual(['saved', 'shown since', 'half-way', 'added'])
})
