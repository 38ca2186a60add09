import { isBlank, type Id } from '@/kit/values/ids'

export type QuestionType = 'Yes or No' | 'Text' | 'Single Choice' | 'Multiple Choice' | 'Scale'

/** An answer, or a tick of a scale, in an editor. It has no id until it is saved. */
export interface FormRow {
  value: string
  value_id?: Id
}

/** A question in the list below an editor. */
export interface ListedQuestion {
  id: Id
  question: string
  question_type: QuestionType
  answer_details: FormRow[]
}

/** The range of a scale as entered in the form. */
export interface RangeFields {
  min: string | number | null
  max: string | number | null
  interval: string | number | null
}

/** The contents of a question editor. The range is only used for scales. */
export interface QuestionForm extends RangeFields {
  question: string
  question_type: QuestionType | null
  answer_details: FormRow[]
  scale_flag: boolean
}

/** The marks and the correct answer of a question in a survey. */
export interface Grading {
  marks: string | number | null
  /** The correct answer of a "Single Choice" question. */
  Answer: string | null
  /** The correct answer unless the type is "Single Choice". Only "Yes or No" questions show it. */
  select: string | null
  /** The type that the question was loaded with. Other types do not keep its `select`. */
  loaded_type?: QuestionType
  /** The correct answers of a "Multiple Choice" question. */
  multiple_answer: FormRow[]
}

/** Whether the ticks of a scale are calculated from its range. */
export const isRanged = ({ question_type, scale_flag }: Pick<QuestionForm, 'question_type' | 'scale_flag'>) =>
  question_type === 'Scale' && scale_flag

const YES_OR_NO = ['Yes', 'No']

/** Returns the answers to choose from. Blank answers of a "Yes or No" question become "Yes" and "No". */
export function choicesOf(type: QuestionType | null, texts: readonly (string | null)[]): string[] {
  if (type === 'Text') return []
  if (type === 'Yes or No')
    return YES_OR_NO.map((word, index) => (texts[index]?.trim() ? texts[index] : word))
  return texts.map((text) => (isBlank(text) ? '' : String(text)))
}
