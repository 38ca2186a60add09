import { $tenant } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { sameValues } from '@/kit/values/ids'
import { activeRecords } from '@/frame/masters/groups/organisation-master'
import { column, text, type StoredRecord } from '@/frame/masters/definition'
import { given } from '@/frame/masters/given'

/** What lead sources and campaigns share: a name, which others may bear too, and a description. */
export const describedColumns = [column('Name', 'name'), column('Description', 'description')]

export const describedFields = (name: string, description: string) => [
  text('name', name, { placeholder: `Enter ${name}`, required: 'Field is required' }),
  text('description', description, { placeholder: `Enter ${description}` }),
]

/** The records that read like the one sent. */
export const findDescribed = (table: string) => async (sent: Record<string, unknown>) => {
  const answer = await $tenant.get(activeRecords(table)(given()))
  return listOf<StoredRecord>(answer).filter((record) => sameValues(record, sent, 'name', 'description'))
}
