export const FIELD_TYPES = ['Numeric', 'Text', 'Date', 'Yes/No', 'List'] as const
export type FieldType = (typeof FIELD_TYPES)[number]

/** A question that a form asks. */
export interface FieldLine {
  field_name: string
  field_type: FieldType | ''
  /** The options of a list or of a yes-or-no question, separated by commas; a list once they have been shown. */
  option_list: string | string[] | null
  yes_no: string | string[] | null
  /** 1 or "1" for a question that must be answered. */
  optional_or_mad: string | number | null
}

/** A question of a task's form, as it is stored. */
export interface FormLine extends FieldLine {
  /** How the answers stand on the screen; the same on every line. */
  invertform_radio: boolean
  ipval: ''
}

export const blankLine = (): FormLine => ({
  field_name: '',
  field_type: '',
  option_list: null,
  yes_no: null,
  optional_or_mad: 0,
  invertform_radio: false,
  ipval: '',
})

/** What follows from the type of a question: only lists and yes-or-no questions have options. */
export const typeFields = (type: FieldType, { option_list }: FieldLine) => ({
  field_type: type,
  option_list: type === 'List' ? option_list : null,
  yes_no: type === 'Yes/No' ? 'Yes,No' : null,
})

/** The lines as they are stored. */
export const storedLines = (lines: readonly FormLine[], isInverted: boolean): FormLine[] =>
  lines.map((line) => ({
    ...line,
    ipval: '',
    optional_or_mad: line.optional_or_mad || 0,
    invertform_radio: isInverted,
  }))

/** Answers are told apart by the names of their questions. */
export const isNameTaken = ({ field_name }: FieldLine, lines: readonly FieldLine[]) =>
  lines.filter((line) => line.field_name.trim() === field_name.trim()).length > 1

const isMissing = (value: FieldLine[keyof FieldLine]) => ['', 'null'].includes(String(value ?? ''))

/** The fields of a line that must be filled before the form can be stored. */
export function missingFields(line: FieldLine): (keyof FieldLine)[] {
  const needed: (keyof FieldLine)[] = ['field_name', 'field_type']
  if (line.field_type === 'List') needed.push('option_list')
  if (line.field_type === 'Yes/No') needed.push('yes_no')
  return needed.filter((field) => isMissing(line[field]))
}
