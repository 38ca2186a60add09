/*
 * Drives write from useWriting with actions that fail or stay pending, and reads the resulting
 * messages from the shared toasts list. Further checks call notSaved directly, which turns a list
 * of failed items into one error whose message names them, grouped by reason.
 */
import { expect, test, vi } from 'vitest'
import { toasts } from '../messages/toast'
import { notSaved } from './partly-saved'
import { ExplainedError, UnclearError } from './save-failure'
import { useWriting } from './writing'

const messages = () => toasts.map(({ message }) => message)

test('shows an error until the next attempt, and ignores a second press', async () => {
  const { busy, write } = useWriting('Region')
  expect(await write(() => Promise.reject(new ExplainedError('Goa is taken.')))).toBe(false)
  expect(messages()).toEqual(['Not saved. Goa is taken.'])

  // The action stays pending until end is called, which keeps busy true while the second press is
  // tried.
  let end = () => {}
  const run = vi.fn(() => new Promise<void>((resolve) => (end = resolve)))
  const first = write(run)
  // The old message goes as soon as an attempt starts, not when it ends.
  expect(messages()).toEqual([])
  expect(busy.value).toBe(true)
  expect(await write(run)).toBe(false)
  end()
  expect(await first).toBe(true)
  expect(run).toHaveBeenCalledOnce()
  expect(busy.value).toBe(false)
})

test('does not say that something failed if it may have been saved', async () => {
  const { write } = useWriting('Region')
  const error = new UnclearError('Check the list.')
  for (const words of ['', 'The region was not saved.']) {
    await write(() => Promise.reject(error), words)
    // The screen's own words would claim a definite failure, so an UnclearError overrides them.
    expect(messages()).toEqual(['This may not have been saved. Check the list.'])
  }
  expect(notSaved([{ item: 'Goa', error }], (name) => name).message).toBe(
    'This may not have been saved: Goa. Check the list.',
  )
})

test('names the records that were not saved, and lets the screen add to the message or replace it', async () => {
  const { write } = useWriting('Regions')
  const error = new ExplainedError('They are taken.')
  const fail = () => {
    const failed = ['Goa', 'Pune', null, 'Agra', 'Kochi'].map((item) => ({ item, error }))
    throw notSaved(failed, (name) => name)
  }
  await write(fail)
  const rest = 'Not saved: Goa, Pune, a row without a name and 2 more. They are taken.'
  expect(messages()).toEqual([rest])
  await write(fail, 'The country is saved.')
  expect(messages()).toEqual([`The country is saved. ${rest}`])
  // A function decides the whole message. Returning undefined shows nothing, yet the message of
  // the previous attempt is still taken back.
  await write(fail, () => undefined)
  expect(messages()).toEqual([])
})

test('gives a reason for each group of records that were not saved', () => {
  const failed = ['Taken', 'Taken', 'Too long.', 'Too short', 'Too old', 'Too new'].map((reason, place) => ({
    item: `Row ${place + 1}`,
    error: new ExplainedError(reason),
  }))
  // Equal reasons share a sentence. After three different reasons, the remaining rows are listed
  // together without theirs.
  expect(notSaved(failed, (name) => name).message).toBe(
    'Not saved: Row 1, Row 2. Taken. Not saved: Row 3. Too long. Not saved: Row 4. Too short. Not saved for other reasons: Row 5, Row 6.',
  )
})
