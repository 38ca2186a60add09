/** A question of a form with its answer, as the server stores them. */
export interface Answer {
  field_name: string
  /** "Text", "Numeric", "Date" or "List"; any other type offers the words in `yes_no`. */
  field_type: string
  uom_name?: string | null
  /** The choices: text separated by commas, or a list once the form has been opened. */
  option_list?: string | string[] | null
  yes_no?: string | string[] | null
  /** 1 or "1" if the question must be answered. */
  optional_or_mad?: string | number | null
  invertform_radio?: boolean | null
  ipval?: string | null
  date_menu?: unknown
  /** Whether the answer was removed after it had been saved. It is kept, but no longer shown. */
  is_delete?: boolean
  is_newlyAdd?: boolean
  unique_ids?: string
}

/** One set of answers to all questions of a form. */
export interface AnswerLine {
  form_data: Answer[]
}

/** A record with questions to answer, such as a task. */
export interface Asking {
  form_data?: unknown
  /** The answers saved so far; the form opens with them. */
  completed_form_data?: unknown
}

const listIn = <Entry>(value: unknown) => (Array.isArray(value) ? (value as Entry[]) : [])

const split = (words: string | string[] | null | undefined) =>
  typeof words === 'string' ? words.split(',') : words

const prepared = (answer: Answer): Answer => ({
  ...answer,
  option_list: split(answer.option_list),
  yes_no: split(answer.yes_no),
  ipval: answer.ipval ?? '',
  date_menu: '',
})

/**
 * Returns the lines a form opens with, or none if it has no questions. They are copies, so that closing the
 * form without saving changes nothing.
 */
export function openingLines({ form_data, completed_form_data }: Asking): AnswerLine[] {
  const questions = listIn<Answer>(form_data)
  if (questions.length === 0) return []
  const answered = listIn<AnswerLine>(completed_form_data)
  const lines = answered.length > 0 ? answered : [{ form_data: questions }]
  return lines.map((line) => ({ form_data: line.form_data.map(prepared) }))
}

/** Returns a new line with the same questions, not yet answered. Some forms store a `key` with it. */
export const addedLine = ({ form_data }: AnswerLine, key?: string): AnswerLine => ({
  form_data: form_data.map(
    ({ field_name, field_type, uom_name, option_list, yes_no, optional_or_mad }): Answer => ({
      field_name,
      field_type,
      uom_name,
      option_list,
      yes_no,
      optional_or_mad,
      ipval: '',
      date_menu: '',
      ...(key && { is_delete: false, unique_ids: key }),
    }),
  ),
})

const randomText = () => Math.random().toString(20).slice(2, 12)
export const lineKey = () => [randomText(), randomText(), randomText()].join('-')

/** Returns a copy of the lines to store, so that later typing does not change them. */
export const storedAnswers = (lines: readonly AnswerLine[]): AnswerLine[] =>
  lines.map(({ form_data }) => ({ form_data: form_data.map((answer) => ({ ...answer })) }))

const questionsOf = ([line]: readonly AnswerLine[]) =>
  line?.form_data.map(({ field_name }) => field_name).join()

/** Whether two forms ask the same questions. */
export const asksTheSame = (one: readonly AnswerLine[], other: readonly AnswerLine[]) =>
  questionsOf(one) === questionsOf(other)

export const isAnswered = (lines: readonly AnswerLine[]) =>
  lines.some(({ form_data }) => form_data.some(({ ipval }) => ipval))

export const isMandatory = ({ optional_or_mad }: Answer) => Number(optional_or_mad) === 1

/** Whether the form was defined as inverted. Its first question holds the flag. */
export const isInverted = ([line]: readonly AnswerLine[]) => Boolean(line?.form_data[0]?.invertform_radio)

/** Returns the choices exactly as they were written: a space after a comma belongs to its choice. */
export const choicesOf = ({ field_type, option_list, yes_no }: Answer) =>
  listIn<string>(split(field_type === 'List' ? option_list : yes_no)).filter((word) => word !== '')
