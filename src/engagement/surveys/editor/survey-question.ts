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

/** A question in the list below the form. Scales with a range keep it. */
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

/** An answer of a question as saved on the server. */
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

/**
 * Returns the marks and the correct answer of a question. They are saved with each answer, so the first one
 * is enough.
 */
export function gradingOf([first]: readonly StoredAnswer[]): Partial<Grading> {
  if (!first) return {}
  const { question_type, correct_answer, marks, multiple_answer } = first
  return {
    marks,
    [question_type === 'Single Choice' ? 'Answer' : 'select']: correct_answer,
    loaded_type: question_type,
    multiple_answer: multiple_answer?.length ? multiple_answer : blankRows(),
  }
}

/** Returns the fields of a question form that come from its saved answers. */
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

/**
 * Returns the fields to save with each answer: the range for ticks of a range, otherwise the marks and the
 * correct answer.
 */
export function answerDetails(form: SurveyQuestionForm) {
  if (isRanged(form)) {
    const { min, max, interval } = form
    return { scale_flag: true, min: Number(min), max: Number(max), interval: Number(interval) }
  }
  const { question_type, loaded_type, marks, multiple_answer } = form
  const select = question_type === 'Yes or No' || question_type === loaded_type ? form.select : null
  return {
    marks,
    select,
    correct_answer: question_type === 'Single Choice' ? form.Answer : select,
    multiple_answer,
  }
}
