/*
 * Validates required form fields: a rule yields true or the message to show.
 */
import { requires } from '@/kit/fields/required'
import { isBlank, isUnfilled } from '@/kit/values/ids'

/**
 * A dot needs digits after it: ".5" matches, "1." does not.
 */
const DECIMAL = /^-?\d*(\.\d+)?$/

export const neededText = requires((value: unknown) => !isUnfilled(value) || 'Field is required')

export const neededNumber = requires((value: unknown) => {
  if (isBlank(value)) return 'Field is Required*'
  // `parseFloat` stops at the first other character.
  return !Number.isNaN(Number.parseFloat(String(value))) || 'Number must be valid'
})

export const neededDecimal = requires((value: unknown) => {
  if (isBlank(value)) return 'Field is Required'
  return DECIMAL.test(String(value)) || 'Number must be valid'
})
