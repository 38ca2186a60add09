import { addedLine, lineKey, openingLines, type Answer, type AnswerLine } from '@/kit/answers/answer-lines'
import { sharedEntries } from '@/kit/requests/shared-record'
import type { Answered } from './pivot'

const withEach = ({ form_data }: AnswerLine, change: (answer: Answer) => Partial<Answer>): AnswerLine => ({
  form_data: form_data.map((answer) => ({ ...answer, ...change(answer) })),
})

/** Entries as they are stored, and as an editor begins with them: none of them is new. */
export const settled = (entries: readonly AnswerLine[]): AnswerLine[] =>
  entries.map((entry) => withEach(entry, ({ is_delete = false }) => ({ is_newlyAdd: false, is_delete })))

export const isShown = ({ form_data }: AnswerLine) => !form_data.some(({ is_delete }) => is_delete)

/**
 * Lays the entries of an editor over those that stand there now. Stored entries keep their places for good, so that each
 * is told apart by its own; what others have added stays, and new ones follow it.
 */
export function entryMerger(read: readonly AnswerLine[]) {
  const count = read.length
  const stored = (entries: readonly AnswerLine[]) => ({ ...settled(entries.slice(0, count)) })
  const names = read.map((_, place) => `entry ${place + 1}`)
  const merge = sharedEntries<Record<number, AnswerLine>>(stored(read), { ...names })
  const keyOf = ({ form_data }: AnswerLine) => form_data[0]?.unique_ids

  return function merged(entries: readonly AnswerLine[], now: readonly AnswerLine[]): AnswerLine[] {
    const added = settled(entries.slice(count))
    // An earlier try can have stored them already.
    const keys = new Set(added.map(keyOf))
    return [
      ...Object.values(merge(stored(entries), stored(now))),
      ...now.slice(count).filter((entry) => !keys.has(keyOf(entry))),
      ...added,
    ]
  }
}

/** A further entry, with the questions as the task asks them. */
export function addedEntry({ form_data, completed_form_data }: Answered): AnswerLine {
  const [template] = openingLines({ form_data })
  const entry = addedLine(template ?? completed_form_data![0]!, lineKey())
  return withEach(entry, () => ({ is_newlyAdd: true }))
}

/** What was stored stays in the list and is only marked; what has just been added goes without a trace. */
export function withoutEntry(entries: readonly AnswerLine[], removed: AnswerLine): AnswerLine[] {
  if (removed.form_data.some(({ is_newlyAdd }) => is_newlyAdd)) {
    return entries.filter((entry) => entry !== removed)
  }
  return entries.map((entry) => (entry === removed ? withEach(entry, () => ({ is_delete: true })) : entry))
}
