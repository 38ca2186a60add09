import { isBlank } from '@/kit/values/ids'

/** One of several options, or "Others" with what the user has typed. Only the typed text is then saved. */
export interface WordOrText {
  word: string | null
  text: string
}

export const OTHERS = 'Others'

/** Returns the choice for a saved value. A value that is not an option was typed in. */
export function toChoice(stored: string | null | undefined, words: readonly string[]): WordOrText {
  if (isBlank(stored)) return { word: stored ?? null, text: '' }
  return words.includes(stored) && stored !== OTHERS
    ? { word: stored, text: '' }
    : { word: OTHERS, text: stored }
}

export const chosenText = ({ word, text }: WordOrText) => (word === OTHERS ? text : word)
