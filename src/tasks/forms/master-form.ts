import type { Id } from '@/kit/values/ids'
import type { FieldLine } from '../checklists/form-lines'

/** A field of a form that belongs to no task. Its answers are saved under its id. */
export interface FormField extends FieldLine {
  id: number
  uom_name: string | null
  ipval: ''
}

/**
 * A saved row of a form. For each field, it has the value under the field's id, and the typed text under the
 * id and the row's position. It also has the field as it was when the row was created.
 */
export type StoredRow = Record<string, unknown>

/** A form that an organisation has created for itself, with the rows filled in so far. */
export interface MasterForm {
  id: Id
  form_name: string | null
  description: string | null
  /** The name of the author. */
  created_by: string | null
  form_data: FormField[] | null
  completed_form_data: StoredRow[] | null
}

/** The parts of a form that its author edits. */
export interface DrawnForm {
  form_name: string
  description: string
  form_data: FormField[]
}

/** Returns the fields to fill in, without the column for buttons that some saved lists contain. */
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
 * Returns a function that numbers new fields. No number is used twice: rows keep the answers of removed
 * fields, and a new field with the same number would show them.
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

/** Returns a form for editing, with at least one field. */
export function drawnForm(form: MasterForm, blank: () => FormField): DrawnForm {
  const fields = fieldsOf(form)
  return {
    form_name: form.form_name ?? '',
    description: form.description ?? '',
    form_data: fields.length ? fields : [blank()],
  }
}

/** Returns the forms whose name, description or author contains the text. */
export function formsWith(text: string, forms: readonly MasterForm[]): MasterForm[] {
  const wanted = text.toLowerCase()
  return forms.filter(({ form_name, description, created_by }) =>
    [form_name, description, created_by].some((part) => part?.toLowerCase().includes(wanted)),
  )
}
