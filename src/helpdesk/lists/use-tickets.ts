import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/http'
import { session, type Entity } from '@/frame/session'
import { useListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { listOf } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import type { ReadTicket } from '../tickets/ticket'
import { statusQuestion, unfinishedStatuses } from './statuses'
import { ticketWindow } from './ticket-window'

/** The tickets that a user may see, with the choices that narrow them. They last while their page is gone and back. */
export function useTickets() {
  const user = session.text('USER_ID')
  const entity_id = session.text('ENTITY_ID')
  const entities = session.list<Entity>('entitydata')

  const choice = useVisitState('tickets', () => ({
    from: null as string | null,
    to: null as string | null,
    statuses: unfinishedStatuses.map(({ value }) => value),
    entities: [Number(entity_id)] as Id[],
  }))
  const isAdmin = ref(false)
  const { rows, show, ...listed } = useListedRows<ReadTicket>('Tickets')

  async function readTickets() {
    const { from, to, statuses, entities: chosen } = choice.value
    const { status, open } = statusQuestion(statuses)
    const answers = await Promise.all(
      (chosen.length ? chosen : [entity_id]).map((entity) =>
        $tenant.get('getTickets/filter', {
          params: {
            from_date: from || 'fromDate',
            to_date: to || 'toDate',
            status,
            user_id: user,
            openStatus: open,
            admin_flag: isAdmin.value ? 'admin_flag' : 'not_admin',
            entity_id: entity,
          },
        }),
      ),
    )
    const tickets = answers.flatMap((answer) => listOf<ReadTicket>(answer))
    // Whoever has just raised a ticket looks for it first.
    return { data: { data: tickets.toSorted((a, b) => Number(b.id) - Number(a.id)) } }
  }

  /** Whose tickets are seen, and since when, has to be known before the list is read. */
  async function begin() {
    const params = { entity_id }
    const roles = await $tenant.get('getUserRoles', { params: { id: user, ...params } })
    isAdmin.value = listOf<string>(roles).includes('Admin')
    if (!choice.value.from) {
      const [earliest] = listOf<string>(
        await $tenant.get('getMinDate/ForTicket/landing', { params: { user_id: user, ...params } }),
      )
      Object.assign(choice.value, ticketWindow(earliest))
    }
    begun = true
    return readTickets()
  }
  let begun = false
  const readAgain = () => show(begun ? readTickets() : begin())
  void readAgain()

  return reactive({
    ...listed,
    rows,
    choice,
    /** Only somebody with several entities has a choice. */
    entities: computed(() => (entities.length > 1 ? entities : [])),
    readAgain,
    drop: (id: Id) => void (rows.value = rows.value.filter((ticket) => !sameId(ticket.id, id))),
  })
}
