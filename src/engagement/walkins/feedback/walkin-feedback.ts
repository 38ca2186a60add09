import type { Id } from '@/kit/values/ids'
import {
  answersGiven,
  askedQuestions,
  type AskedQuestion,
  type StoredQuestion,
} from '../../questions/answering'
import { orderTicks } from '../../questions/scale-ticks'

export interface StoredAnswer extends StoredQuestion {
  result: string | null
}

/** Returns the questions for a visitor. The ticks of a scale are sorted. */
export const feedbackQuestions = (stored: readonly StoredQuestion[]) =>
  askedQuestions(
    stored.map((question) =>
      question.question_type === 'Scale'
        ? { ...question, answer_text: orderTicks(question.answer_text || [], (text) => text ?? '') }
        : question,
    ),
  )

/** Returns the questions with their saved answers. Each ticked option is saved in a separate row. */
export function answeredQuestions(stored: readonly StoredAnswer[]): AskedQuestion[] {
  const isSame = (a: StoredAnswer, b: StoredAnswer) =>
    a.question_type === 'Multiple Choice' && a.question_type === b.question_type && a.question === b.question
  const first = stored.filter((row, index) => !stored.slice(0, index).some((other) => isSame(row, other)))
  return feedbackQuestions(first).map((question, index) => {
    const row = first[index]!
    if (question.question_type === 'Multiple Choice')
      question.answervalue = stored.filter((other) => isSame(row, other)).map(({ result }) => result ?? '')
    else if (question.question_type === 'Scale')
      question.answervalue = positionOf(row.result, question.answer_text)
    else question.answervalue = row.result
    return question
  })
}

function positionOf(result: string | null, ticks: readonly string[]): number | null {
  const position = ticks.indexOf(String(result))
  return position < 0 ? null : position
}

/** Returns a row for each answer. A skipped question has an empty row, unless it allows several answers. */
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

export type FeedbackRow = ReturnType<typeof feedbackRows>[number]

/** Returns the rows that are not saved yet. Some may have been saved although the response was lost. */
export function missingRows(
  rows: readonly FeedbackRow[],
  questions: readonly AskedQuestion[],
  stored: readonly StoredAnswer[],
): FeedbackRow[] {
  const textOf = new Map(questions.map(({ id, question }) => [id, question]))
  const there = [...stored]
  return rows.filter((row) => {
    const place = there.findIndex(
      ({ question, question_type, result }) =>
        question === textOf.get(row.question_id) &&
        question_type === row.question_type &&
        (result ?? '') === row.result,
    )
    if (place >= 0) there.splice(place, 1)
    return place < 0
  })
}
