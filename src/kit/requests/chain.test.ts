/*
 * Tests step chains against a form whose steps write what they send into a log instead of calling
 * a server. A test sets a reason to make a step fail, edits the entries, runs the chain again and
 * reads the log to see which steps were repeated.
 */
import { AxiosError, type AxiosResponse } from 'axios'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { toasts } from '../messages/toast'
import { resumable, runChain, type Step } from './chain'

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => {
  vi.restoreAllMocks()
  // The list of toasts is shared by all tests, so leftovers would shift `toasts[0]`.
  toasts.splice(0)
})

const refusal = new AxiosError('422', '', undefined, null, { status: 422 } as AxiosResponse)

/**
 * Returns two steps that send the name, and one between them that sends nothing. A step fails as long as
 * `reasons` contains a reason for it.
 */
function form() {
  const entries = { name: 'Asha' }
  const sent: string[] = []
  const reasons: Record<string, unknown> = {}
  const step = (failure: string, more: Partial<Step> = {}): Step => ({
    failure,
    run(name) {
      // Logged before the step can throw, so failed attempts count too. A step without `sends`
      // gets undefined, which the filter drops: "mark".
      sent.push([failure, name].filter(Boolean).join(' '))
      if (reasons[failure]) throw reasons[failure]
    },
    ...more,
  })
  const sends = () => entries.name
  const steps = [step('record', { sends }), step('mark'), step('mail', { sends })]
  /** Returns what has been sent since the last call. */
  const news = () => sent.splice(0)
  return { entries, reasons, steps, news }
}

test('runs failed steps again, and steps whose data has changed', async () => {
  const { entries, reasons, steps, news } = form()
  const { run } = resumable(steps)
  reasons.mail = refusal
  expect(await run()).toEqual({ failure: 'mail', error: refusal })
  expect(news()).toEqual(['record Asha', 'mark', 'mail Asha'])

  delete reasons.mail
  entries.name = 'Usha'
  expect(await run()).toBeNull()
  // "mark" sends nothing, so its data cannot differ and it is skipped. "mail" runs because it
  // never succeeded.
  expect(news()).toEqual(['record Usha', 'mail Usha'])
  await run()
  expect(news()).toEqual([])
})

test('checks whether a step was saved if there was no response', async () => {
  const { entries, reasons, steps, news } = form()
  const isStored = vi.fn(async () => true)
  const { run } = resumable([{ ...steps[0]!, isStored }])
  reasons.record = refusal
  await run()
  await run()
  expect(isStored).not.toHaveBeenCalled()

  reasons.record = new Error('lost')
  await run()
  delete reasons.record
  // Empties the log of the three failed attempts, so that the next check sees only the last run.
  news()
  expect(await run()).toBeNull()
  expect(isStored).toHaveBeenCalledWith('Asha')
  // `isStored` confirms "Asha", which is also the current name, so the step counts as done without
  // being sent.
  expect(news()).toEqual([])
  entries.name = 'Usha'
  await run()
  expect(news()).toEqual(['record Usha'])
})

test('continues from its message, with the current data', async () => {
  const { entries, reasons, steps, news } = form()
  reasons.mark = new Error('away')
  expect(await runChain(steps)).toBe(false)
  expect(toasts[0]!.message).toContain('mark')
  delete reasons.mark
  news()
  entries.name = 'Usha'
  toasts[0]!.action!.run()
  // The button does not return its promise. A timer fires only after the pending promise
  // callbacks, when the chain has finished.
  await new Promise((resolve) => setTimeout(resolve))
  expect(news()).toEqual(['record Usha', 'mark', 'mail Usha'])
})

test('removes the offer to try again when the user starts over', async () => {
  const failing = { failure: 'Not closed.', run: () => Promise.reject(new Error('away')) }
  await runChain([failing], 'tasks/1')
  await runChain([failing], 'tasks/2')
  await runChain([], 'tasks/1')
  // The empty chain for tasks/1 succeeds after removing that record's offer; the one for tasks/2
  // stays.
  expect(toasts).toHaveLength(1)
})
