import type { Id } from '@/kit/values/ids'
import { choicesOf, type QuestionType } from './question'

/** The chosen or typed text, the ticked texts, or the position on a scale. */
export type AnswerValue = string | string[] | number | null

export interface StoredQuestion {
  id: Id
  /** Of a question of a survey. */
  survey_id?: Id
  question: string
  question_type: QuestionType
  answer_text: (string | null)[] | null
}

/** Answers are stored after their question: one that has none yet is the one just sent. */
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

/** Numbered and without answers. */
export const askedQuestions = (stored: readonly StoredQuestion[]): AskedQuestion[] =>
  stored.map(({ id, question, question_type, answer_text }, index) => ({
    id,
    sno: index + 1,
    question,
    question_type,
    answer_text: choicesOf(question_type, answer_text || []),
    answervalue: question_type === 'Multiple Choice' ? [] : null,
  }))

/** The texts by which an answer is stored, one a row; none when nothing was answered. */
export function answersGiven({ question_type, answer_text, answervalue }: AskedQuestion): string[] {
  if (Array.isArray(answervalue)) return answer_text.filter((text) => answervalue.includes(text))
  if (answervalue === null) return []
  if (question_type === 'Scale') return answer_text.slice(Number(answervalue)).slice(0, 1)
  const text = String(answervalue)
  if (!text.trim()) return []
  // A choice counts as it stands, also with a blank at its end.
  return [question_type === 'Text' ? text.trim() : text]
}

/** What is asked before answers are stored for good while some are missing; empty when none is. */
export function missingAnswers(questions: readonly AskedQuestion[]): string {
  const open = questions.filter((question) => !answersGiven(question).length).map(({ sno }) => sno)
  if (!open.length) return ''
  const which = open.length > 1 ? `Questions ${open.join(', ')} have` : `Question ${open[0]} has`
  return `${which} no answer yet, and you cannot add one later.`
}
