import { $tenant } from '@/frame/http'
import { useActiveRecords, useRecordList, type NamedRecord } from '@/frame/record-list'
import { session } from '@/frame/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { Holiday, WeekOff } from './sla-due'
import type { ListedService } from './ticket-form'

type Category = NamedRecord & { department: Id | null }

/** What a ticket is raised with: services under their categories, people, and the days off that move its dates. */
export function useTicketLists(departments: () => Id[]) {
  const of = <Row>(table: string) => useActiveRecords(table) as unknown as ListedRows<Row>
  return {
    categories: of<Category>('service_category'),
    services: of<ListedService & { name: string }>('service'),
    departments: useActiveRecords('department'),
    users: useActiveRecords('users'),
    holidays: of<Holiday>('holiday'),
    weekOffs: of<WeekOff>('weekoff'),
    /** The people of the chosen departments. */
    people: useRecordList(
      () =>
        departments().length
          ? path`users_gets/department?active=true&entity_id=${session.text('ENTITY_ID')}`
          : '',
      { client: $tenant, params: () => ({ dept_id: departments() }) },
    ),
  }
}

export type TicketLists = ReturnType<typeof useTicketLists>
