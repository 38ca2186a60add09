import { addedLine, lineKey, openingLines, type Answer, type AnswerLine } from '@/kit/answers/answer-lines'
import type { Answered } from './pivot'

const withEach = ({ form_data }: AnswerLine, change: (answer: Answer) => Partial<Answer>): AnswerLine => ({
  form_data: form_data.map((answer) => ({ ...answer, ...change(answer) })),
})

/** Entries as they are stored, and as an editor begins with them: none of them is new. */
export const settled = (entries: readonly AnswerLine[]): AnswerLine[] =>
  entries.map((entry) => withEach(entry, ({ is_delete = false }) => ({ is_newlyAdd: false, is_delete })))

export const isShown = ({ form_data }: AnswerLine) => !form_data.some(({ is_delete }) => is_delete)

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
