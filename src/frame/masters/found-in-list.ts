import { fingerprint } from '@/kit/forms/unsaved'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import type { Field, FormDefinition, FormsOfMaster, StoredRecord } from './definition'
import { given, type Given } from './given'

/**
 * Finds a new record whose response was lost, if the form has no name check: in the master's list, among
 * records that did not exist when the form opened. Older ones with the same name are ignored.
 */
export function foundInList(
  { client, list }: Pick<FormsOfMaster, 'client' | 'list'>,
  { fields }: Pick<FormDefinition, 'fields'>,
  entries: Given['entries'],
): Pick<FormDefinition, 'find' | 'known'> {
  if (!list) return {}
  const read = async () => listOf<StoredRecord>(await client.get(list(true, given())))
  let before: StoredRecord[] | undefined
  read()
    .then((rows) => (before = rows))
    .catch((error) => logFailure('Records before a new one', error))

  /** Whether a row names the chosen option, if the list contains its name instead of its id. */
  const namesChoice = (row: StoredRecord, { key, options }: Field, sent: Record<string, unknown>) => {
    const listedAs = 'listedAs' in options && options.listedAs
    const chosen = entries[key]?.find(({ id }) => sameId(id as Id, sent[key] as Id))
    return !listedAs || !chosen || sameText(row[listedAs], chosen.name)
  }

  /** Compares only the fields that the list contains. */
  const isLike = (row: StoredRecord, sent: Record<string, unknown>) => {
    const compared = fields.map(({ key }) => key).filter((key) => fingerprint(sent[key]) && key in row)
    return (
      compared.length > 0 &&
      compared.every((key) => fingerprint(row[key]) === fingerprint(sent[key])) &&
      fields.every((field) => namesChoice(row, field, sent))
    )
  }
  return { find: async (sent) => (await read()).filter((row) => isLike(row, sent)), known: () => before }
}
