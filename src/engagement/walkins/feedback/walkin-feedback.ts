import type { Id } from '@/kit/values/ids'
import {
  answersGiven,
  askedQuestions,
  type AskedQuestion,
  type StoredQuestion,
} from '../../questions/answering'

export interface StoredAnswer extends StoredQuestion {
  result: string | null
}

/** Stored answers as their questions; the options ticked in one question lie in a row each. */
export function answeredQuestions(stored: readonly StoredAnswer[]): AskedQuestion[] {
  const isSame = (a: StoredAnswer, b: StoredAnswer) =>
    a.question_type === 'Multiple Choice' && a.question_type === b.question_type && a.question === b.question
  const first = stored.filter((row, index) => !stored.slice(0, index).some((other) => isSame(row, other)))
  return askedQuestions(first).map((question, index) => {
    const row = first[index]!
    if (question.question_type === 'Multiple Choice')
      question.answervalue = stored.filter((other) => isSame(row, other)).map(({ result }) => result ?? '')
    else if (question.question_type === 'Scale')
      question.answervalue = Math.max(0, question.answer_text.indexOf(String(row.result)))
    else question.answervalue = row.result
    return question
  })
}

/** One row for each answer; a question left out has an empty one, unless it takes several. */
export const feedbackRows = (
  questions: readonly AskedQuestion[],
  walkin: { id: Id; in_date: string },
  entity: string,
) =>
  questions.flatMap((question) => {
    const given = answersGiven(question)
    const results = given.length || question.question_type === 'Multiple Choice' ? given : ['']
    return results.map((result) => ({
      walkins_id: walkin.id,
      question_id: question.id,
      question_type: question.question_type,
      entity,
      date: walkin.in_date,
      result,
    }))
  })
