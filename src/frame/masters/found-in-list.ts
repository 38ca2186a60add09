import { fingerprint } from '@/kit/forms/unsaved'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import type { FormDefinition, FormsOfMaster, StoredRecord } from './definition'
import { given } from './given'

/**
 * How a new record is found whose answer was lost, where nobody looks up names: in the list of its master, among those
 * that were not there when the form opened. A namesake may be there, and is left alone.
 */
export function foundInList(
  { client, list }: Pick<FormsOfMaster, 'client' | 'list'>,
  { fields }: Pick<FormDefinition, 'fields'>,
): Pick<FormDefinition, 'find' | 'known'> {
  if (!list) return {}
  const read = async () => listOf<StoredRecord>(await client.get(list(true, given())))
  let before: StoredRecord[] | undefined
  read()
    .then((rows) => (before = rows))
    .catch((error) => logFailure('Records before a new one', error))

  /** The list need not tell all that was sent. */
  const isLike = (row: StoredRecord, sent: Record<string, unknown>) => {
    const told = fields.map(({ key }) => key).filter((key) => fingerprint(sent[key]) && key in row)
    return told.length > 0 && told.every((key) => fingerprint(row[key]) === fingerprint(sent[key]))
  }
  return { find: async (sent) => (await read()).filter((row) => isLike(row, sent)), known: () => before }
}
