import { computed } from 'vue'
import { useRecordList } from '../record-list'
import type { MasterDefinition, StoredRecord } from './definition'
import { given } from './given'

export type Tab = 'active' | 'inactive'

/** The active and the inactive records of a master. Where one address answers both, it is read once. */
export function useMasterLists(master: MasterDefinition) {
  const known = given()
  const isOneList = master.list(true, known) === master.list(false, known)
  const read = (active: boolean) =>
    useRecordList<StoredRecord>(master.list(active, known), { client: master.client })
  const active = read(true)
  const lists = { active, inactive: isOneList ? active : read(false) }

  /** A record that does not say whether it is active is. */
  const isShown = (tab: Tab) => (record: StoredRecord) =>
    !isOneList || (record.active === false) === (tab === 'inactive')
  const shown = (tab: Tab) => {
    const found = lists[tab].rows.filter(isShown(tab))
    return master.rows ? master.rows(found) : found
  }
  const rows = computed<Record<Tab, StoredRecord[]>>(() => ({
    active: shown('active'),
    inactive: shown('inactive'),
  }))

  const readBoth = () =>
    Promise.all([...new Set([lists.active, lists.inactive])].map((list) => list.readAgain()))
  return { lists, rows, readBoth }
}
