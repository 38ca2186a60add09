import { sameId, type Id } from '@/kit/values/ids'
import type { QuestionType } from './question'

/** The result for one answer of a question. */
export interface ResultRow {
  question_id: Id
  question: string
  question_type: QuestionType
  answer_text: string | null
  /** The share of this answer, from 0 to 100. */
  percentage: number | string | null
  /** The answers that were typed in. */
  text_arr: string[] | null
}

export interface ResultQuestion {
  id: Id
  question: string
  question_type: QuestionType
  texts: string[] | null
  values: { text: string; percentage: number }[]
}

/** Groups the rows by question, in the order in which the questions first appear. */
export function resultQuestions(rows: readonly ResultRow[]): ResultQuestion[] {
  const questions: ResultQuestion[] = []
  for (const row of rows) {
    let question = questions.find(({ id }) => sameId(id, row.question_id))
    if (!question) {
      const { question_id: id, question: text, question_type, text_arr: texts } = row
      question = { id, question: text, question_type, texts, values: [] }
      questions.push(question)
    }
    question.values.push({ text: row.answer_text ?? '', percentage: Number(row.percentage) || 0 })
  }
  return questions
}
