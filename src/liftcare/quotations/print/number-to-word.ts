const WORDS = ['zero', 'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine']

/** A single figure in words; for anything else there is none. */
export const numberToWord = (value: number | string): string => WORDS[Number(value)] ?? '~'
