/** A question of a task's form, as it is stored. */
export interface FormLine {
  field_name: string
  field_type: FieldType | ''
  /** The options of a list or of a yes-or-no question, separated by commas. */
  option_list: string
  yes_no: string
  /** "1" for a question that must be answered. */
  optional_or_mad: string | number
  /** The answers stand in rows below the questions; the same on every line. */
  invertform_radio: boolean
  ipval: ''
}

export const FIELD_TYPES = ['Numeric', 'Text', 'Date', 'Yes/No', 'List'] as const
export type FieldType = (typeof FIELD_TYPES)[number]

export const blankLine = (): FormLine => ({
  field_name: '',
  field_type: '',
  option_list: '',
  yes_no: '',
  optional_or_mad: '',
  invertform_radio: false,
  ipval: '',
})

/** The lines as they are stored. */
export const storedLines = (lines: readonly FormLine[], isInverted: boolean): FormLine[] =>
  lines.map((line) => ({
    ...line,
    ipval: '',
    optional_or_mad: line.optional_or_mad === '' ? 0 : line.optional_or_mad,
    invertform_radio: isInverted,
  }))

const isMissing = (text: string | null | undefined) => !text || text === 'null'

/** The fields of a line that must be filled before the form can be stored. */
export function missingFields(line: FormLine): (keyof FormLine)[] {
  const needed: (keyof FormLine)[] = ['field_name', 'field_type']
  if (line.field_type === 'List') needed.push('option_list')
  if (line.field_type === 'Yes/No') needed.push('yes_no')
  return needed.filter((field) => isMissing(line[field] as string))
}
