/** A question of a form together with its answer, as both are stored. */
export interface Answer {
  field_name: string
  /** "Text", "Numeric", "Date" or "List"; anything else is a choice between the words of `yes_no`. */
  field_type: string
  uom_name?: string | null
  /** Words to choose from: separated by commas, or a list once they have been shown. */
  option_list?: string | string[] | null
  yes_no?: string | string[] | null
  /** 1 or "1" for a question that must be answered. */
  optional_or_mad?: string | number | null
  invertform_radio?: boolean | null
  ipval?: string | null
  date_menu?: unknown
  /** Taken out after it was stored: it is kept, but shown no more. */
  is_delete?: boolean
  is_newlyAdd?: boolean
  unique_ids?: string
}

/** All questions, answered once. */
export interface AnswerLine {
  form_data: Answer[]
}

/** Work that asks questions. */
export interface Asking {
  form_data?: unknown
  /** Lines that were answered before, and are gone on with. */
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

/** The lines with which a form opens: none when nothing is asked. They are copies, so that closing it changes nothing. */
export function openingLines({ form_data, completed_form_data }: Asking): AnswerLine[] {
  const questions = listIn<Answer>(form_data)
  if (questions.length === 0) return []
  const answered = listIn<AnswerLine>(completed_form_data)
  const lines = answered.length > 0 ? answered : [{ form_data: questions }]
  return lines.map((line) => ({ form_data: line.form_data.map(prepared) }))
}

/** A further line with the same questions. Some lists of answers know an added line by a key of its own. */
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

/** The lines as they are stored; what is typed later does not change them. */
export const storedAnswers = (lines: readonly AnswerLine[]): AnswerLine[] =>
  lines.map(({ form_data }) => ({ form_data: form_data.map((answer) => ({ ...answer })) }))

export const isMandatory = ({ optional_or_mad }: Answer) => Number(optional_or_mad) === 1

/** The first question speaks for the form. */
export const isInverted = ([line]: readonly AnswerLine[]) => Boolean(line?.form_data[0]?.invertform_radio)

/** The words on offer, as they were written: a blank behind a comma belongs to its word. */
export const choicesOf = ({ field_type, option_list, yes_no }: Answer) =>
  listIn<string>(split(field_type === 'List' ? option_list : yes_no)).filter((word) => word !== '')
