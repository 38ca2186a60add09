import type { Id } from '@/kit/values/ids'
import type { FieldLine } from '../checklists/form-lines'

/** A field of a form that stands by itself. Its answers are kept under its id. */
export interface FormField extends FieldLine {
  id: number
  uom_name: string | null
  ipval: ''
}

/**
 * A row as a form keeps it. For every field it holds under the field's id the value, under the id and the row's place
 * what was typed, and how the field was when the row was made.
 */
export type StoredRow = Record<string, unknown>

/** A form that an organisation has drawn up for itself, with the rows filled in so far. */
export interface MasterForm {
  id: Id
  form_name: string | null
  description: string | null
  /** The name of who has drawn it up. */
  created_by: string | null
  form_data: FormField[] | null
  completed_form_data: StoredRow[] | null
}

/** What its author writes of a form. */
export interface DrawnForm {
  form_name: string
  description: string
  form_data: FormField[]
}

/** The fields to be filled in: lists of fields also hold the column for the buttons. */
export const fieldsOf = ({ form_data }: Pick<MasterForm, 'form_data'>): FormField[] =>
  (form_data ?? []).filter(({ field_type }) => (field_type as string) !== '__action__')

export const blankField = (id: number): FormField => ({
  id,
  field_name: '',
  field_type: '',
  option_list: null,
  yes_no: null,
  uom_name: null,
  optional_or_mad: 0,
  ipval: '',
})

/**
 * Numbers for new fields. One that a field has ever had never comes back, or the new field would show the answers of the
 * old one: these stay in the rows when a field is taken out.
 */
export function fieldNumbers(form: Pick<MasterForm, 'form_data' | 'completed_form_data'>): () => number {
  let last = 0
  const pass = (id: number) => (last = Math.max(last, id || 0))
  for (const { id } of fieldsOf(form)) pass(Number(id))
  for (const row of form.completed_form_data ?? []) {
    for (const key of Object.keys(row)) pass(Number.parseInt(key, 10))
  }
  return () => ++last
}

/** A form as its author finds it; there is always a field to go on with. */
export function drawnForm(form: MasterForm, blank: () => FormField): DrawnForm {
  const fields = fieldsOf(form)
  return {
    form_name: form.form_name ?? '',
    description: form.description ?? '',
    form_data: fields.length ? fields : [blank()],
  }
}

/** The forms whose name, description or author holds the text, taken as it is. */
export function formsWith(text: string, forms: readonly MasterForm[]): MasterForm[] {
  const wanted = text.toLowerCase()
  return forms.filter(({ form_name, description, created_by }) =>
    [form_name, description, created_by].some((part) => part?.toLowerCase().includes(wanted)),
  )
}
