import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session, type Entity } from '@/frame/session/session'
import { useListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { rowsOrNone } from '@/kit/requests/list-of'
import { today } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { noteTicket } from '../tickets/known-tickets'
import { isAdmin, listTickets } from '../tickets/listed-tickets'
import type { ReadTicket } from '../tickets/ticket'
import { OPEN, unfinishedStatuses } from './statuses'
import { recentMonths, ticketWindow } from './ticket-window'

/**
 * Loads the tickets that the user may see, with their filters. The filters are kept when the user comes back
 * to the page.
 */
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

  /** The end of the period that the page has proposed. Once it has passed, the next one replaces it. */
  const proposed = useVisitState('proposed end', () => null as string | null)
  function follow() {
    const { to } = choice.value
    if (to && to === proposed.value && to < today()) choice.value.to = proposed.value = recentMonths().to
  }

  async function readTickets() {
    follow()
    const { from, to, statuses, entities: chosen } = choice.value
    const question = { from, to, statuses, withOpen: statuses.includes(OPEN), asAdmin: asAdmin.value }
    const answers = await Promise.all(
      (chosen.length ? chosen : [entity_id]).map((entity) =>
        listTickets<ReadTicket>({ ...question, entity }),
      ),
    )
    const tickets = answers.flat()
    tickets.forEach(noteTicket)
    // Users first look for a ticket that they have just raised, so the newest comes first.
    return { data: { data: tickets.toSorted((a, b) => Number(b.id) - Number(a.id)) } }
  }

  /** Finds out whether the user is an administrator and which period to show first, then loads the list. */
  async function begin() {
    asAdmin.value = await isAdmin()
    if (!choice.value.from) {
      const [earliest] = await rowsOrNone<string | null>(
        $tenant.get('getMinDate/ForTicket/landing', { params: { user_id: user, entity_id } }),
      )
      Object.assign(choice.value, ticketWindow(earliest))
      proposed.value = choice.value.to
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
    /** Empty if the user has only one entity to choose from. */
    entities: computed(() => (entities.length > 1 ? entities : [])),
    readAgain,
    drop: (id: Id) => void (rows.value = rows.value.filter((ticket) => !sameId(ticket.id, id))),
  })
}
