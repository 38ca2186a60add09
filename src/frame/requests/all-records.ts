import { derivedList } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import { session } from '../session/session'
import { useActiveRecords, useRecordList, type NamedRecord } from './record-list'

/**
 * Loads the records of a table, including inactive ones, because older records still refer to them. A page
 * that has the active records already can pass them.
 */
export function useAllRecords<Row = NamedRecord>(table: string, active = useActiveRecords<Row>(table)) {
  const former = useRecordList<Row>(path`${table}?active=false&entity_id=${session.text('ENTITY_ID')}`)
  return derivedList(() => [...active.rows, ...former.rows], active, former)
}
