import { computed, reactive } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useOwnRoles } from '@/frame/session/own-roles'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { neededRead } from '@/kit/requests/needed-read'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { checklistAddress, type Checkpoint } from './checkpoints'
import { awaitedTechnician, offeredActions } from './offered-actions'
import type { Allocation, OwnTimes, Ticket } from './ticket'

export type TicketWork = ReturnType<typeof useTicket>

/** Loads a ticket. The server sends the record itself, or a list with only this record. */
export async function readTicket(id: Id): Promise<Ticket | undefined> {
  const { data } = await $tenant.get(path`get_tickets_view_tbl/${id}`)
  return Array.isArray(data.data) ? data.data[0] : data.data
}

/** Loads a ticket and the user's actions. Administrators can assign it even without `dispatches`. */
export function useTicket(id: Id, dispatches = false) {
  const userId = session.number('USER_ID') ?? 0
  const roles = useOwnRoles()
  const known = reactive({
    ticket: null as Ticket | null,
    allocations: [] as Allocation[],
    order: [] as Id[],
    own: null as OwnTimes | null,
  })

  async function read() {
    const [ticket, allocations, order, own] = await Promise.all([
      readTicket(id),
      $tenant.get(path`get_tkt_allocation_data/${id}/${userId}`),
      $tenant.get(path`get_tktallocate_data_order/${id}`),
      $tenant.get(path`get_emp_start_time/${id}/${userId}`),
    ])
    const rows = listOf<Allocation>(allocations)
    Object.assign(known, {
      // A response may leave out the ticket or its technicians, so keep what is already known.
      ticket: ticket ?? known.ticket,
      allocations: rows.length ? rows : known.allocations,
      order: listOf<{ assigned_to: Id }>(order).map(({ assigned_to }) => assigned_to),
      own: listOf<OwnTimes>(own).at(-1) ?? null,
    })
  }

  /** The last allocation. All of them contain the same data about the whole ticket. */
  const whole = computed(() => known.allocations.at(-1))
  const points = useRecordList<Checkpoint>(() =>
    known.ticket && whole.value ? checklistAddress(known.ticket, whole.value) : '',
  )
  const reading = neededRead(async () => {
    await read()
    void points.readAgain()
  })

  return reactive({
    id,
    userId,
    known,
    whole,
    reading,
    points,
    read,
    actions: computed(() =>
      known.ticket
        ? offeredActions({ ...known, ticket: known.ticket, userId, dispatches: dispatches || roles.isAdmin })
        : [],
    ),
    awaited: computed(() => awaitedTechnician({ ...known, userId })),
    /** Whether the user's roles could not be loaded. Administrators may then miss some actions. */
    lacksRoles: computed(() => !dispatches && roles.hasFailed),
    readRoles: roles.readAgain,
  })
}
