import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { knownLeavers } from '@/approvals/leavers'
import { $tenant } from '@/frame/requests/http'
import { useOwnRoles } from '@/frame/session/own-roles'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { neededRead } from '@/kit/requests/needed-read'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { checklistAddress, type Checkpoint } from './checkpoints'
import { awaitedTechnician, offeredActions, type TicketState } from './offered-actions'
import { isFormer, type Allocation, type OwnTimes, type Ticket } from './ticket'

export type TicketWork = ReturnType<typeof useTicket>

/** Loads a ticket. The server sends the record itself, or a list with only this record. */
export async function readTicket(id: Id): Promise<Ticket | undefined> {
  const { data } = await $tenant.get(path`get_tickets_view_tbl/${id}`)
  return Array.isArray(data.data) ? data.data[0] : data.data
}

const rowsAt = <Row>(address: string) => rowsOrNone<Row>($tenant.get(address))

const ifLoaded = <Part>(reading: Promise<Part>): Promise<Part | undefined> =>
  reading.catch((error) => void logFailure('Technicians of a ticket', error))

/** Loads a ticket and the user's actions. Administrators can assign it even without `dispatches`. */
export function useTicket(
  id: Id,
  {
    dispatches = false,
    takesBackAny = false,
    readonly = false,
  }: Partial<Pick<TicketState, 'dispatches' | 'takesBackAny'>> & { readonly?: boolean } = {},
) {
  const userId = session.number('USER_ID') ?? 0
  const roles = useOwnRoles()
  const hasRoles = ref(false)
  void roles.whenRead().then(() => (hasRoles.value = true))
  /** Undefined values have not been loaded yet, or could not be. */
  const known = reactive({
    ticket: null as Ticket | null,
    allocations: undefined as Allocation[] | undefined,
    order: undefined as Id[] | undefined,
    own: undefined as OwnTimes | null | undefined,
  })

  const readAllocations = () => rowsAt<Allocation>(path`get_tkt_allocation_data/${id}/${userId}`)
  /**
   * Removes technicians who were taken off the ticket. A response may leave out all technicians, so this
   * keeps those already known, unless the ticket is open.
   */
  const currentOf = (rows: Allocation[], { status }: Ticket) =>
    rows.length || status === 'Open' ? rows.filter((row) => !isFormer(row)) : (known.allocations ?? [])
  async function readOrder() {
    const rows = await rowsAt<{ assigned_to: Id }>(path`get_tktallocate_data_order/${id}`)
    return rows.map(({ assigned_to }) => assigned_to)
  }
  const readOwn = async () =>
    (await rowsAt<OwnTimes>(path`get_emp_start_time/${id}/${userId}`)).at(-1) ?? null

  /** Loads the ticket again. Only the ticket itself is required; the rest stays as it was after a failure. */
  async function read() {
    const [ticket = known.ticket, rows, turns = known.order, own = known.own] = await Promise.all([
      readTicket(id),
      ifLoaded(readAllocations()),
      ifLoaded(readOrder()),
      ifLoaded(readOwn()),
    ])
    if (!ticket) throw new Error('The response contains no ticket')
    const allocations = rows ? currentOf(rows, ticket) : known.allocations
    const isAmong = (some: Allocation[] = [], technician: Id) =>
      some.some(({ assigned_to }) => sameId(assigned_to, technician))
    const order = turns?.filter((one) => isAmong(allocations, one) || !isAmong(rows, one))
    Object.assign(known, { ticket, allocations, order, own })
  }

  /** The last allocation. All of them contain the same data about the whole ticket. */
  const whole = computed(() => known.allocations?.at(-1))
  const points = useRecordList<Checkpoint>(() =>
    known.ticket && whole.value ? checklistAddress(known.ticket, whole.value) : '',
  )
  const reading = neededRead(async () => {
    await read()
    void points.readAgain()
  })

  const offered = (left?: TicketState['left']) =>
    known.ticket
      ? offeredActions({
          ...known,
          ticket: known.ticket,
          userId,
          dispatches: dispatches || roles.isAdmin,
          takesBackAny,
          left,
        })
      : []
  const isIdle = () => hasRoles.value && !roles.hasFailed && !offered().length
  const left = shallowRef<TicketState['left']>()
  /** Everyone but the user. */
  const others = { has: (one: string) => !sameId(one, userId) }
  // Loads who has left, but only if that could add an action.
  watch(
    () => !readonly && offered(others).length > offered().length,
    async () => (left.value = await knownLeavers()),
    { once: true },
  )

  return reactive({
    id,
    userId,
    known,
    whole,
    reading,
    points,
    read,
    /** Loads the technicians again, and throws if that fails. */
    async readTechnicians() {
      known.allocations = currentOf(await readAllocations(), known.ticket!)
    },
    actions: computed(() => offered(left.value)),
    /** Whether something besides the ticket could not be loaded. Actions may then be missing. */
    isIncomplete: computed(() => Object.values(known).includes(undefined)),
    /** Whether the ticket is paused and the user cannot resume it. False until their roles are known. */
    isHeld: computed(() => whole.value?.tkt_status === 'Pause' && isIdle()),
    /** Whether the ticket is open and the user cannot assign it. False until their roles are known. */
    isUnassigned: computed(() => known.ticket?.status === 'Open' && isIdle()),
    awaited: computed(() => awaitedTechnician({ ...known, userId })),
    /** Whether the user's roles could not be loaded. Administrators may then miss some actions. */
    lacksRoles: computed(() => !dispatches && roles.hasFailed),
    readRoles: roles.readAgain,
  })
}
