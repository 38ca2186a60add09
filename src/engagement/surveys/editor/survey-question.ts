import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import {
  isRanged,
  type FormRow,
  type Grading,
  type ListedQuestion,
  type QuestionForm,
  type QuestionType,
} from '../../questions/question'

export interface SurveyQuestionForm extends QuestionForm, Grading {}

/** A question of the list below the form; a scale in range mode keeps its range. */
export type ListedSurveyQuestion = ListedQuestion &
  Pick<SurveyQuestionForm, 'min' | 'max' | 'interval' | 'scale_flag'>

export function listedQuestion(id: Id, form: SurveyQuestionForm): ListedSurveyQuestion {
  const { question, question_type, answer_details, min, max, interval } = form
  return {
    id,
    question,
    question_type: question_type!,
    answer_details,
    min,
    max,
    interval,
    scale_flag: isRanged(form),
  }
}

/** A stored answer of a question. */
export interface StoredAnswer {
  id: Id
  question_id?: Id
  answer_text: string | null
  question_type: QuestionType
  correct_answer: string | null
  marks: string | number | null
  min: string | number | null
  max: string | number | null
  interval: string | number | null
  multiple_answer: FormRow[] | null
  scale_flag: boolean | number | string | null
}

const blankRows = (): FormRow[] => [{ value: '' }, { value: '' }]

export const blankQuestion = (): SurveyQuestionForm => ({
  question: '',
  question_type: null,
  answer_details: blankRows(),
  scale_flag: false,
  min: null,
  max: null,
  interval: null,
  marks: null,
  Answer: null,
  select: null,
  multiple_answer: blankRows(),
})

export const inOrder = (rows: readonly StoredAnswer[]) => rows.toSorted((a, b) => Number(a.id) - Number(b.id))

export const formRow = ({ id, answer_text }: Pick<StoredAnswer, 'id' | 'answer_text'>): FormRow => ({
  value: answer_text ?? '',
  value_id: id,
})

/** Marks and correct answer stand on every answer of a question; the first one tells. */
export function gradingOf([first]: readonly StoredAnswer[]): Partial<Grading> {
  if (!first) return {}
  const { question_type, correct_answer, marks, multiple_answer } = first
  return {
    marks,
    [question_type === 'Single Choice' ? 'Answer' : 'select']: correct_answer,
    multiple_answer: multiple_answer?.length ? multiple_answer : blankRows(),
  }
}

/** What the form of a stored question takes from its answers. */
export function answersInForm(stored: readonly StoredAnswer[]): Partial<SurveyQuestionForm> {
  const rows = inOrder(stored)
  const [first] = rows
  if (!first) return {}
  const { min, max, interval, scale_flag } = first
  return {
    ...gradingOf(rows),
    min,
    max,
    interval,
    scale_flag: isOn(scale_flag),
    answer_details: rows.map(formRow),
  }
}

/** What is written with each answer; ticks from a range carry their range and no marks. */
export function answerDetails(form: SurveyQuestionForm) {
  if (isRanged(form)) {
    const { min, max, interval } = form
    return { scale_flag: true, min: Number(min), max: Number(max), interval: Number(interval) }
  }
  const { question_type, marks, multiple_answer } = form
  const select = question_type === 'Yes or No' ? form.select : null
  return {
    marks,
    select,
    correct_answer: question_type === 'Single Choice' ? form.Answer : select,
    multiple_answer,
  }
}
