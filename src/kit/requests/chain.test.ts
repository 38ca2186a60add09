import { afterEach, expect, test } from 'vitest'
import { toasts } from '../messages/toast'
import { runChain } from './chain'

afterEach(() => void toasts.splice(0))

test('a chain goes on from the step that has failed', async () => {
  const taken: string[] = []
  let isAway = true
  const step = (name: string, fails = false) => ({
    failure: `${name} is missing.`,
    run() {
      if (fails && isAway) throw new Error('away')
      taken.push(name)
    },
  })
  expect(await runChain([step('first'), step('second', true), step('third')])).toBe(false)
  expect(taken).toEqual(['first'])
  expect(toasts[0]!.message).toContain('second is missing.')

  isAway = false
  toasts[0]!.action!.run()
  await new Promise((resolve) => setTimeout(resolve))
  expect(taken).toEqual(['first', 'second', 'third'])
})

test('whoever begins anew is not offered to go on with the earlier try', async () => {
  const failing = { failure: 'Not closed.', run: () => Promise.reject(new Error('away')) }
  await runChain([failing], 'tasks/1')
  await runChain([failing], 'tasks/2')
  await runChain([], 'tasks/1')
  expect(toasts).toHaveLength(1)
})
