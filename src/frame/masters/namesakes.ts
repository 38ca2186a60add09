import { foundOrNone } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { isUnfilled } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import type { FormDefinition, FormsOfMaster, StoredRecord } from './definition'
import { given } from './given'

/**
 * Returns the key of the field that names a record: the first required text field, else the first text field, else
 * the first field.
 */
export function nameKeyOf({ fields }: Pick<FormDefinition, 'fields'>) {
  const texts = fields.filter(({ kind }) => kind === 'text')
  return (texts.find(({ options }) => options.required) ?? texts[0] ?? fields[0]!).key
}

/** Returns the field that no other record may share: the one that names a record, unless the form says so. */
export const uniqueField = (form: Pick<FormDefinition, 'fields' | 'dropsTaken'>) => {
  const key = typeof form.dropsTaken === 'string' ? form.dropsTaken : nameKeyOf(form)
  return form.fields.find((field) => field.key === key)!
}

/** Whether an active (or inactive) record has the same name, or other unique value, as these values. */
export async function hasNamesake(
  { client, list, rows = (read) => read }: Pick<FormsOfMaster, 'client' | 'list' | 'rows'>,
  form: Pick<FormDefinition, 'fields' | 'dropsTaken' | 'isNamesake'>,
  values: Record<string, unknown>,
  active: boolean,
): Promise<boolean> {
  const { key } = uniqueField(form)
  if (!list || isUnfilled(values[key])) return false
  const read = await foundOrNone(client.get(list(active, given())).then(listOf<StoredRecord>))
  return rows([...read]).some(
    (row) =>
      (row.active ?? active) === active &&
      sameText(row[key], values[key]) &&
      (form.isNamesake?.(row, values) ?? true),
  )
}
