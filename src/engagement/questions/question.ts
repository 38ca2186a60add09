import { isBlank, type Id } from '@/kit/values/ids'

export type QuestionType = 'Yes or No' | 'Text' | 'Single Choice' | 'Multiple Choice' | 'Scale'

/** A choice, or a tick of a scale, as it stands in an editor; its id is absent until it is stored. */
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

/** A range as its fields hold it. */
export interface RangeFields {
  min: string | number | null
  max: string | number | null
  interval: string | number | null
}

/** What a question editor holds. Range mode belongs to scales only. */
export interface QuestionForm extends RangeFields {
  question: string
  question_type: QuestionType | null
  answer_details: FormRow[]
  scale_flag: boolean
}

/** What makes a question of a survey one with a right answer. */
export interface Grading {
  marks: string | number | null
  /** The correct answer of a "Single Choice" question … */
  Answer: string | null
  /** … of a "Yes or No" question … */
  select: string | null
  /** … and of a "Multiple Choice" question. */
  multiple_answer: FormRow[]
}

/** Whether the ticks of a question come from its range. */
export const isRanged = ({ question_type, scale_flag }: Pick<QuestionForm, 'question_type' | 'scale_flag'>) =>
  question_type === 'Scale' && scale_flag

const YES_OR_NO = ['Yes', 'No']

/** What a question offers. A "Yes or No" question says so as long as nothing else has been typed. */
export function choicesOf(type: QuestionType | null, texts: readonly (string | null)[]): string[] {
  if (type === 'Text') return []
  if (type === 'Yes or No')
    return YES_OR_NO.map((word, index) => (texts[index]?.trim() ? texts[index] : word))
  return texts.map((text) => (isBlank(text) ? '' : String(text)))
}
