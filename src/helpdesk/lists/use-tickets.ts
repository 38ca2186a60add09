import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session, type Entity } from '@/frame/session/session'
import { useListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { listOrNone } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import { noteTicket } from '../tickets/known-tickets'
import { isAdmin, listTickets } from '../tickets/listed-tickets'
import type { ReadTicket } from '../tickets/ticket'
import { OPEN, unfinishedStatuses } from './statuses'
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
  const asAdmin = ref(false)
  const { rows, show, ...listed } = useListedRows<ReadTicket>('Tickets')

  async function readTickets() {
    const { from, to, statuses, entities: chosen } = choice.value
    const question = { from, to, statuses, withOpen: statuses.includes(OPEN), asAdmin: asAdmin.value }
    const answers = await Promise.all(
      (chosen.length ? chosen : [entity_id]).map((entity) =>
        listTickets<ReadTicket>({ ...question, entity }),
      ),
    )
    const tickets = answers.flat()
    tickets.forEach(noteTicket)
    // Whoever has just raised a ticket looks for it first.
    return { data: { data: tickets.toSorted((a, b) => Number(b.id) - Number(a.id)) } }
  }

  /** Whose tickets are seen, and since when, has to be known before the list is read. */
  async function begin() {
    asAdmin.value = await isAdmin()
    if (!choice.value.from) {
      const [earliest] = listOrNone<string | null>(
        await $tenant.get('getMinDate/ForTicket/landing', { params: { user_id: user, entity_id } }),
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
