import type { Id } from '@/kit/values/ids'
import { choicesOf, type QuestionType } from './question'

/** The chosen option or typed answer, the ticked options, or the position on a scale. */
export type AnswerValue = string | string[] | number | null

export interface StoredQuestion {
  id: Id
  /** Only for questions of a survey. */
  survey_id?: Id
  question: string
  question_type: QuestionType
  answer_text: (string | null)[] | null
}

/**
 * Whether a question has no answers to choose from yet. After a lost response, this identifies the question
 * just sent.
 */
export const hasNoAnswers = ({ answer_text }: StoredQuestion) =>
  (answer_text || []).every((text) => text === null)

/** A question as a respondent sees it. */
export interface AskedQuestion {
  id: Id
  sno: number
  question: string
  question_type: QuestionType
  answer_text: string[]
  answervalue: AnswerValue
}

/** Returns the questions with their numbers, ready to be answered. */
export const askedQuestions = (stored: readonly StoredQuestion[]): AskedQuestion[] =>
  stored.map(({ id, question, question_type, answer_text }, index) => ({
    id,
    sno: index + 1,
    question,
    question_type,
    answer_text: choicesOf(question_type, answer_text || []),
    answervalue: question_type === 'Multiple Choice' ? [] : null,
  }))

/** Returns the strings to save for an answer, one per record. Empty if the question was not answered. */
export function answersGiven({ question_type, answer_text, answervalue }: AskedQuestion): string[] {
  if (Array.isArray(answervalue)) return answer_text.filter((text) => answervalue.includes(text))
  if (answervalue === null) return []
  if (question_type === 'Scale') return answer_text.slice(Number(answervalue)).slice(0, 1)
  const text = String(answervalue)
  if (!text.trim()) return []
  // A choice is saved exactly as it was offered, even with a space at its end.
  return [question_type === 'Text' ? text.trim() : text]
}

/** Returns a warning that names the questions without an answer, or "" if there are none. */
export function missingAnswers(questions: readonly AskedQuestion[]): string {
  const open = questions.filter((question) => !answersGiven(question).length).map(({ sno }) => sno)
  if (!open.length) return ''
  const which = open.length > 1 ? `Questions ${open.join(', ')} have` : `Question ${open[0]} has`
  return `${which} no answer yet, and you cannot add one later.`
}
