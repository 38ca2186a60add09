import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { global_push_toast, mountToasts, toasts } from './toast'

let takeAway: () => void

beforeEach(() => {
  vi.useFakeTimers()
  takeAway = mountToasts()
})
afterEach(() => {
  takeAway()
  vi.useRealTimers()
})

const messages = () => toasts.map(({ message }) => message)

test('four messages at most, the newest on top', () => {
  for (const message of ['1', '2', '3', '4', '5']) global_push_toast('info', message)
  expect(messages()).toEqual(['5', '4', '3', '2'])
})

test('messages go by themselves, errors later, and those with an action only when answered', async () => {
  const run = vi.fn()
  global_push_toast('error', 'not saved', { name: 'Try again', run })
  global_push_toast('error', 'failed')
  global_push_toast('success', 'saved')
  await nextTick()

  vi.advanceTimersByTime(6_000)
  expect(messages()).toEqual(['failed', 'not saved'])
  vi.advanceTimersByTime(60_000)
  expect(messages()).toEqual(['not saved'])

  document.querySelector<HTMLButtonElement>('.toast .action')?.click()
  expect(run).toHaveBeenCalledOnce()
  expect(messages()).toEqual([])
})
