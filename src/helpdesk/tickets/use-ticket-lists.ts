import { shallowRef } from 'vue'
import {
  readActiveRecords,
  useActiveRecords,
  useRecordList,
  type NamedRecord,
} from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { asList } from '@/kit/lists/listed-rows'
import { noneIfMissing } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { ownDaysOff, type BranchHoliday, type BranchWeekOff } from './own-days-off'
import type { DaysOff } from './sla-due'
import type { ListedService } from './ticket-form'

type Category = NamedRecord & { department: Id | null }

/**
 * Loads what a ticket form needs: categories, services, people, and the days off that affect its due dates.
 */
export function useTicketLists(departments: () => Id[]) {
  const entity = session.text('ENTITY_ID')
  const of = <Row>(table: string) => useActiveRecords<Row>(table)

  const users = shallowRef<NamedRecord[]>([])
  const daysOff = shallowRef<DaysOff>({ holidays: [], weekOffs: [] })

  return {
    categories: of<Category>('service_category'),
    services: of<ListedService & { name: string }>('service'),
    departments: useActiveRecords('department'),
    /** The people of the chosen departments. */
    people: useRecordList(
      () => (departments().length ? path`users_gets/department?active=true&entity_id=${entity}` : ''),
      { waitsFor: 'Choose a department first', params: () => ({ dept_id: departments() }) },
    ),
    users,
    daysOff,
    /** Loads what a ticket cannot be saved without: its due dates or its assignees would be wrong. */
    async readNeeded() {
      const [people, holidays, weekOffs] = await Promise.all([
        readActiveRecords('users'),
        noneIfMissing(readActiveRecords<BranchHoliday>('holiday')),
        noneIfMissing(readActiveRecords<BranchWeekOff>('weekoff')),
      ])
      users.value = people
      daysOff.value = ownDaysOff(holidays, weekOffs)
    },
  }
}

export type TicketLists = ReturnType<typeof useTicketLists>

/** Returns the services of the chosen category, for a pick list. */
export const servicesOf = ({ services }: TicketLists, category: Id | null): typeof services =>
  isBlank(category)
    ? { ...asList([]), waitsFor: 'Choose a service category first' }
    : { ...services, rows: services.rows.filter((one) => sameId(one.service_category_id, category)) }

export const NO_SERVICES = 'No services in this category yet'
