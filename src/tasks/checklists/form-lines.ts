export const FIELD_TYPES = ['Numeric', 'Text', 'Date', 'Yes/No', 'List'] as const
export type FieldType = (typeof FIELD_TYPES)[number]

/** A question in a form. */
export interface FieldLine {
  field_name: string
  field_type: FieldType | ''
  /** The options of the question, separated by commas. Saved answers contain them as an array. */
  option_list: string | string[] | null
  yes_no: string | string[] | null
  /** 1 or "1" if an answer is required. */
  optional_or_mad: string | number | null
}

/** A question in the form of a task, as it is saved. */
export interface FormLine extends FieldLine {
  /** Whether the answers are shown in the inverted layout. The same for all lines of a form. */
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

/** Returns the fields that depend on the type. Only lists and yes/no questions have options. */
export const typeFields = (type: FieldType, { option_list }: FieldLine) => ({
  field_type: type,
  option_list: type === 'List' ? option_list : null,
  yes_no: type === 'Yes/No' ? 'Yes,No' : null,
})

/** Returns the lines as they are saved. */
export const storedLines = (lines: readonly FormLine[], isInverted: boolean): FormLine[] =>
  lines.map((line) => ({
    ...line,
    ipval: '',
    optional_or_mad: line.optional_or_mad || 0,
    invertform_radio: isInverted,
  }))

/** Whether another line has the same name, which would mix up the answers. */
export const isNameTaken = ({ field_name }: FieldLine, lines: readonly FieldLine[]) =>
  lines.filter((line) => line.field_name.trim() === field_name.trim()).length > 1

const isMissing = (value: FieldLine[keyof FieldLine]) => ['', 'null'].includes(String(value ?? ''))

/** Returns the fields of a line that are required and still empty. */
export function missingFields(line: FieldLine): (keyof FieldLine)[] {
  const needed: (keyof FieldLine)[] = ['field_name', 'field_type']
  if (line.field_type === 'List') needed.push('option_list')
  if (line.field_type === 'Yes/No') needed.push('yes_no')
  return needed.filter((field) => isMissing(line[field]))
}
