/** Key-press filters of text fields: a key that does not fit is not typed. They look at one key at a time. */

const NAME_CHARACTER = /^[\p{L}\p{M}\p{N} ]$/u

/** Letters, digits and the blank. Keys without a character of their own, such as Enter, keep working. */
export function alphaNuemericSpace(event: KeyboardEvent) {
  const isCharacter = [...event.key].length === 1
  if (isCharacter && !NAME_CHARACTER.test(event.key)) event.preventDefault()
}

const POINT = 46
const MINUS = 45

/** Digits and the point; without an event it looks at the one that is being handled. */
export const isNumber = (event?: KeyboardEvent) => letThrough(event, [POINT])

export const isNumber_allow_negative = (event?: KeyboardEvent) => letThrough(event, [POINT, MINUS])

/** The name by which the budget screens know the same filter. */
export const isNumber_allow_negaative = isNumber_allow_negative

function letThrough(event = window.event as KeyboardEvent, signs: number[]) {
  const code = event.which || event.keyCode
  const isControl = code <= 31
  const isDigit = code >= 48 && code <= 57
  if (!isControl && !isDigit && !signs.includes(code)) event.preventDefault()
}
