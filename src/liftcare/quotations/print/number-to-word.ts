const WORDS = ['zero', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine']

/** Returns a single digit in words, or "~" for any other number. */
export const numberToWord = (value: number | string): string => WORDS[Number(value)] ?? '~'
