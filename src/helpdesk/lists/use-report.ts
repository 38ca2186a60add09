import { computed, nextTick, watch } from 'vue'
import { useFilterLevels, type FilterLevel } from '@/frame/filters/filter-levels'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { statusQuestion } from './statuses'
import { recentMonths } from './ticket-window'
import type { ReportedTicket } from './report-ticket'

const levels = (): FilterLevel[] => {
  const entity_id = session.text('ENTITY_ID')
  return [
    {
      key: 'ticket_id',
      label: 'Ticket No',
      none: 'byTicket',
      title: 'tkt_id',
      address: path`tickets?entity_id=${entity_id}`,
    },
    {
      key: 'dept_id',
      label: 'Department',
      none: 'dept',
      address: path`department?active=true&entity_id=${entity_id}`,
    },
    {
      key: 'user_id',
      label: 'User',
      none: 'user_Id',
      address: ({ dept_id }) => (Array.isArray(dept_id) ? 'users_gets/department?active=true' : ''),
      waitsFor: 'Choose a department first',
      params: ({ dept_id }) => ({ dept_id, entity_id }),
    },
    {
      key: 'ser_category',
      label: 'Service Category',
      none: 'serviceCategory',
      address: path`service_category?active=true&entity_id=${entity_id}`,
    },
  ]
}

/** A ticket in the list from which the filter "Ticket No" is filled. */
interface KnownTicket {
  id: Id
  tkt_id: string | null
}

/** With `everything`, all entries of these filters are selected at first. */
const CHOSEN = ['ticket_id', 'dept_id', 'user_id']

interface ReportOptions {
  /** Whether the report can be filtered by status. */
  byStatus?: boolean
  /** Whether all tickets, departments and users are selected at first. */
  everything?: boolean
}

/** Loads a report on tickets, with its filters, when it is opened and after a click on "Apply". */
export function useTicketReport(address: string, { byStatus, everything }: ReportOptions = {}) {
  const filters = useFilterLevels(levels())
  const range = useVisitState(`${address} period`, () => recentMonths()).value
  const choice = useVisitState(`${address} statuses`, () => ({ statuses: [] as string[] })).value
  /** The choices of each filter. "all" includes entries that are added later. */
  const kept = useVisitState<Record<string, Id[] | 'all'>>(`${address} filters`, () =>
    everything ? Object.fromEntries(CHOSEN.map((key) => [key, 'all'])) : {},
  )
  /** The choices to begin with: those of the last visit, or the default. */
  const first = { ...kept.value }

  const isWhole = (key: string) => filters.choices[key]!.length === filters.lists[key]!.rows.length
  /**
   * If all entries of a filter are selected, its `none` value is sent instead of their ids. The response then
   * includes tickets without a department or assignee.
   */
  const words = () =>
    Object.fromEntries(
      filters.levels.map(({ key, none }) => {
        const isNarrowed = key === 'user_id' && !isWhole('dept_id')
        return [key, isWhole(key) && !isNarrowed ? none : filters.words[key]!]
      }),
    )
  const params = () => {
    const { status, open } = statusQuestion(choice.statuses)
    return {
      from_date: range.from || 'fromDate',
      to_date: range.to || 'toDate',
      ...words(),
      ...(byStatus ? { status, open_status: open } : {}),
      entity_id: session.text('ENTITY_ID'),
    }
  }
  let hasBegun = !Object.values(first).some((ids) => ids.length > 0)
  const rows = useRecordList<ReportedTicket>(() => (hasBegun ? address : ''), { params })

  const keys = filters.levels.map(({ key }) => key)
  for (const key of keys)
    watch(
      () => filters.lists[key]!.rows,
      (all) => {
        const ids = hasBegun ? everything && CHOSEN.includes(key) && 'all' : first[key]
        if (ids) filters.choose(key, ids === 'all' ? all.map(({ id }) => id) : ids)
      },
    )
  const areChoicesRead = computed(() => Object.keys(first).every((key) => !filters.lists[key]!.reading))
  watch(areChoicesRead, async () => {
    // Once the departments are chosen, their people have to be loaded, too.
    await nextTick()
    if (!areChoicesRead.value || hasBegun) return
    hasBegun = true
    void rows.readAgain()
  })
  watch(
    () =>
      keys.map((key) => {
        const chosen = filters.choices[key]!
        return [key, chosen.length && isWhole(key) ? 'all' : chosen] as const
      }),
    (chosen) => {
      if (hasBegun) kept.value = Object.fromEntries(chosen)
    },
  )
  const known = filters.lists.ticket_id as ListedRows<KnownTicket>
  /** The ids of all tickets by their numbers, because the rows of the reports only contain the numbers. */
  const ids = computed(() => new Map(known.rows.map(({ id, tkt_id }) => [tkt_id, id])))
  return { filters, range, choice, rows, ids }
}
