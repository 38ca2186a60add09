/*
 * Sends hand-made `keypress` events through each filter and reads from `defaultPrevented` which
 * keys it blocked.
 */
import { expect, test } from 'vitest'
import { alphaNuemericSpace, isNumber, isNumber_allow_negative } from './key-filters'

test.each([
  [isNumber, ['5', '.', 'Backspace'], ['e', '+', '-']],
  [isNumber_allow_negative, ['5', '.', '-', 'Backspace'], ['e', '+']],
  [alphaNuemericSpace, ['a', '9', ' ', 'é', 'ह', '%', '-', '/', '+', 'Enter'], ['<', '$', '=']],
])('%o allows %j and blocks %j', (filter, typed, stopped) => {
  const isTyped = (key: string) => {
    const event = new KeyboardEvent('keypress', { key, cancelable: true })
    // The number filters read `which`. Named keys get 8, a control code, which they let through.
    Object.defineProperty(event, 'which', { value: key.length === 1 ? key.charCodeAt(0) : 8 })
    filter(event)
    return !event.defaultPrevented
  }
  expect([...typed, ...stopped].filter(isTyped)).toEqual(typed)
})
