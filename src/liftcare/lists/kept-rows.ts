import type { ScopedQuestion } from './scoped-list'

/**
 * Returns a function that loads rows, and keeps them while only the page, its size or the text (the parameter
 * `text`) changes. The same request again, as after a decision, loads them again.
 */
export function keptRows<Loaded>(read: (question: ScopedQuestion) => Promise<Loaded>, text?: string) {
  let kept: { words: string; view: string; rows: Promise<Loaded> } | undefined

  return (question: ScopedQuestion): Promise<Loaded> => {
    const { page, size, words } = question
    const [typed, others] = text ? [words[text], { ...words, [text]: undefined }] : ['', words]
    const now = { words: JSON.stringify(others), view: JSON.stringify([page, size, typed]) }
    const isTurned = kept?.words === now.words && kept.view !== now.view
    const rows = isTurned ? kept!.rows : read(question)
    const own = (kept = { ...now, rows })
    rows.catch(() => {
      if (kept === own) kept = undefined
    })
    return rows
  }
}
