import { isBlank } from '@/kit/values/ids'

/** One of a few fixed words, or "Others" with a text beside it, which is then what is stored. */
export interface WordOrText {
  word: string | null
  text: string
}

export const OTHERS = 'Others'

/** A stored text that is none of the words was typed. */
export function toChoice(stored: string | null | undefined, words: readonly string[]): WordOrText {
  if (isBlank(stored)) return { word: stored ?? null, text: '' }
  return words.includes(stored) && stored !== OTHERS
    ? { word: stored, text: '' }
    : { word: OTHERS, text: stored }
}

export const chosenText = ({ word, text }: WordOrText) => (word === OTHERS ? text : word)
