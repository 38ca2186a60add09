import { $tenant } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { sameValues } from '@/kit/values/ids'
import { activeRecords } from '@/frame/masters/groups/organisation-master'
import { column, text, type StoredRecord } from '@/frame/masters/definition'
import { given } from '@/frame/masters/given'

/** The columns of lead sources and campaigns. Their names need not be unique. */
export const describedColumns = [column('Name', 'name'), column('Description', 'description')]

export const describedFields = (name: string, description: string) => [
  text('name', name, { placeholder: `Enter ${name}`, required: 'Field is required' }),
  text('description', description, { placeholder: `Enter ${description}` }),
]

/** Returns a function that finds the records with the name and description that were sent. */
export const findDescribed = (table: string) => async (sent: Record<string, unknown>) => {
  const answer = await $tenant.get(activeRecords(table)(given()))
  return listOf<StoredRecord>(answer).filter((record) => sameValues(record, sent, 'name', 'description'))
}
