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
import { recentMonths, ticketWindow, type DateWindow } from './ticket-window'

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
  function propose(period: DateWindow) {
    Object.assign(choice.value, period)
    proposed.value = period.to
  }
  /** The first period, if the user was in its fields when it was found. The next list fills it in. */
  let late: DateWindow | undefined
  function follow() {
    if (late && !choice.value.from && !choice.value.to) propose(late)
    late = undefined
    const { to } = choice.value
    if (to && to === proposed.value && to < today()) choice.value.to = proposed.value = recentMonths().to
  }

  async function readTickets(period?: DateWindow) {
    follow()
    const { statuses, entities: chosen } = choice.value
    const { from, to } = period ?? choice.value
    const question = { from, to, statuses, withOpen: statuses.includes(OPEN), asAdmin: asAdmin.value }
    const answers = await Promise.all(
      (chosen.length ? chosen : [entity_id]).map(async (entity) =>
        (await listTickets<ReadTicket>({ ...question, entity })).map((ticket) => ({ ...ticket, entity })),
      ),
    )
    const tickets = answers.flat()
    tickets.forEach(noteTicket)
    // Users first look for a ticket that they have just raised, so the newest comes first.
    return { data: { data: tickets.toSorted((a, b) => Number(b.id) - Number(a.id)) } }
  }

  /** Returns the day of the user's earliest unfinished ticket, in a list. */
  const earliestOwn = () =>
    rowsOrNone<string | null>(
      $tenant.get('getMinDate/ForTicket/landing', { params: { user_id: user, entity_id } }),
    )

  /** Whether the user has gone to the fields of the period. A proposal would then mix with what they type. */
  let isEntered = false

  /** Finds out whether the user is an administrator and which period to show first, then loads the list. */
  async function begin() {
    const hasPeriod = () => Boolean(choice.value.from || choice.value.to)
    const [admin, [earliest]] = await Promise.all([isAdmin(), hasPeriod() ? [] : earliestOwn()])
    asAdmin.value = admin
    begun = true
    if (hasPeriod()) return readTickets()
    const period = ticketWindow(earliest)
    const { from } = recentMonths()
    // Administrators also see the tickets of others, which may be older than their own.
    if (admin && from < period.from) period.from = from
    if (!isEntered) propose(period)
    const list = readTickets(period)
    // Only now, because each list fills in what is set before it.
    if (isEntered) late = period
    return list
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
    /** Call this when the user goes to the fields of the period. */
    keepPeriod: () => void (isEntered = true),
    drop: (id: Id) => void (rows.value = rows.value.filter((ticket) => !sameId(ticket.id, id))),
  })
}
