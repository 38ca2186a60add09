import { useActivityLists } from '@/kit/lists/activity-lists'
import { isOff } from '@/kit/values/switches'
import { useRecordList } from '../requests/record-list'
import type { MasterDefinition, StoredRecord } from './definition'
import { given } from './given'

/**
 * Loads the active and the inactive records of a master, with a single request if both have the same address.
 */
export function useMasterLists(master: MasterDefinition) {
  const known = given()
  const isOneList = master.list(true, known) === master.list(false, known)
  const read = (active: boolean) =>
    useRecordList<StoredRecord>(master.list(active, known), {
      client: master.client,
      instead: master.instead?.(active),
    })
  const first = read(true)

  return useActivityLists((active) => (active || isOneList ? first : read(false)), {
    inactive: master.words?.inactive,
    narrow(records, active) {
      // Records without the field `active` count as active.
      const found = isOneList ? records.filter((record) => isOff(record.active) !== active) : records
      return master.rows ? master.rows(found) : found
    },
  })
}
