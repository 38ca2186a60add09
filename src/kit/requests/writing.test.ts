import { expect, test, vi } from 'vitest'
import { toasts } from '../messages/toast'
import { notSaved } from './partly-saved'
import { ExplainedError } from './save-failure'
import { useWriting } from './writing'

const told = () => toasts.map(({ message }) => message)

test('a failure is told until the next try, and a second press does nothing', async () => {
  const { busy, write } = useWriting('Region')
  expect(await write(() => Promise.reject(new ExplainedError('Goa is taken.')))).toBe(false)
  expect(told()).toEqual(['Not saved. Goa is taken.'])

  let end = () => {}
  const run = vi.fn(() => new Promise<void>((resolve) => (end = resolve)))
  const first = write(run)
  expect(told()).toEqual([])
  expect(busy.value).toBe(true)
  expect(await write(run)).toBe(false)
  end()
  expect(await first).toBe(true)
  expect(run).toHaveBeenCalledOnce()
  expect(busy.value).toBe(false)
})

test('an action that has stored a part names the rest, and its screen can say more or say it elsewhere', async () => {
  const { write } = useWriting('Regions')
  const error = new ExplainedError('They are taken.')
  const fail = () => {
    const failed = ['Goa', 'Pune', null, 'Agra', 'Kochi'].map((item) => ({ item, error }))
    throw notSaved(failed, (name) => name)
  }
  await write(fail)
  const rest = 'Not saved: Goa, Pune, a row without a name and 2 more. They are taken.'
  expect(told()).toEqual([rest])
  await write(fail, 'The country is saved.')
  expect(told()).toEqual([`The country is saved. ${rest}`])
  await write(fail, () => undefined)
  expect(told()).toEqual([])
})
