import { addedLine, lineKey, openingLines, type Answer, type AnswerLine } from '@/kit/answers/answer-lines'
import { sharedEntries } from '@/kit/requests/shared-record'
import type { Answered } from './pivot'

const withEach = ({ form_data }: AnswerLine, change: (answer: Answer) => Partial<Answer>): AnswerLine => ({
  form_data: form_data.map((answer) => ({ ...answer, ...change(answer) })),
})

/** Returns the entries as they are saved and as the editor starts with them: none is marked as new. */
export const settled = (entries: readonly AnswerLine[]): AnswerLine[] =>
  entries.map((entry) => withEach(entry, ({ is_delete = false }) => ({ is_newlyAdd: false, is_delete })))

export const isShown = ({ form_data }: AnswerLine) => !form_data.some(({ is_delete }) => is_delete)

/**
 * Returns a function that merges the entries of an editor with the latest saved ones. Saved entries are
 * identified by their positions, which never change. Entries that others have added are kept, and new ones
 * come last.
 */
export function entryMerger(read: readonly AnswerLine[]) {
  const count = read.length
  const stored = (entries: readonly AnswerLine[]) => ({ ...settled(entries.slice(0, count)) })
  const names = read.map((_, place) => `entry ${place + 1}`)
  const merge = sharedEntries<Record<number, AnswerLine>>(stored(read), { ...names })
  const keyOf = ({ form_data }: AnswerLine) => form_data[0]?.unique_ids

  return function merged(entries: readonly AnswerLine[], now: readonly AnswerLine[]): AnswerLine[] {
    const added = settled(entries.slice(count))
    // An earlier attempt may have saved them already.
    const keys = new Set(added.map(keyOf))
    return [
      ...Object.values(merge(stored(entries), stored(now))),
      ...now.slice(count).filter((entry) => !keys.has(keyOf(entry))),
      ...added,
    ]
  }
}

/** Returns a new entry with the questions of the task. */
export function addedEntry({ form_data, completed_form_data }: Answered): AnswerLine {
  const [template] = openingLines({ form_data })
  const entry = addedLine(template ?? completed_form_data![0]!, lineKey())
  return withEach(entry, () => ({ is_newlyAdd: true }))
}

/** Removes an entry. A saved one stays in the list and is only marked as removed. */
export function withoutEntry(entries: readonly AnswerLine[], removed: AnswerLine): AnswerLine[] {
  if (removed.form_data.some(({ is_newlyAdd }) => is_newlyAdd)) {
    return entries.filter((entry) => entry !== removed)
  }
  return entries.map((entry) => (entry === removed ? withEach(entry, () => ({ is_delete: true })) : entry))
}
