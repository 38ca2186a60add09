// Key filters for text fields. They look at one key at a time and block it if it does not fit.

const NAME_CHARACTER = /^[\p{L}\p{M}\p{N}\p{P}+ ]$/u

/**
 * Allows letters, digits, spaces and punctuation, but no other symbols. Keys that type no character, such as
 * Enter, keep working.
 */
export function alphaNuemericSpace(event: KeyboardEvent) {
  const isCharacter = [...event.key].length === 1
  if (isCharacter && !NAME_CHARACTER.test(event.key)) event.preventDefault()
}

const POINT = 46
const MINUS = 45
const COMMA = 44

/** Allows digits and the decimal point. Without an argument it checks the event that is being handled. */
export const isNumber = (event?: KeyboardEvent) => letThrough(event, [POINT])

export const isNumber_allow_negative = (event?: KeyboardEvent) => letThrough(event, [POINT, MINUS])

/**
 * Allows digits, the decimal point and commas, and a minus if `negative` is set. If commas were blocked,
 * "1200,5" would become 12005 instead of an error.
 */
export const isAmount = (event: KeyboardEvent, negative?: boolean) =>
  letThrough(event, negative ? [POINT, COMMA, MINUS] : [POINT, COMMA])

/** Another name for `isNumber_allow_negative`. */
export const isNumber_allow_negaative = isNumber_allow_negative

function letThrough(event = window.event as KeyboardEvent, signs: number[]) {
  const code = event.which || event.keyCode
  const isControl = code <= 31
  const isDigit = code >= 48 && code <= 57
  if (!isControl && !isDigit && !signs.includes(code)) event.preventDefault()
}
