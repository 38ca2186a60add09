import { computed, reactive, watch } from 'vue'
import { useFilterLevels, type FilterLevel } from '@/frame/filters/filter-levels'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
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

/** Chosen at the start where everything is. */
const CHOSEN = ['ticket_id', 'dept_id', 'user_id']

/** So many ids of each kind fit into an address; of more users, all of some departments are sent as all there are. */
const MOST_IDS = 200

interface ReportOptions {
  /** The report can be narrowed by status. */
  byStatus?: boolean
  /** Every ticket, department and user is chosen at first. */
  everything?: boolean
}

/** A report of tickets: what narrows it, and its rows. It is read when it is opened, and then on "Apply". */
export function useTicketReport(address: string, { byStatus, everything }: ReportOptions = {}) {
  const filters = useFilterLevels(levels())
  const range = reactive(recentMonths())
  const choice = reactive({ statuses: [] as string[] })

  const isWhole = (key: string) => filters.choices[key]!.length === filters.lists[key]!.rows.length
  /** All entries are sent as the word for "all": it also finds what has no department, or nobody yet. */
  const words = () =>
    Object.fromEntries(
      filters.levels.map(({ key, none }) => {
        const isNarrowed = key === 'user_id' && !isWhole('dept_id')
        const isAll = isWhole(key) && (!isNarrowed || filters.choices[key]!.length > MOST_IDS)
        return [key, isAll ? none : filters.words[key]!]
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
  const areChoicesRead = computed(() => CHOSEN.every((key) => !filters.lists[key]!.reading))
  const isReady = computed(() => !everything || areChoicesRead.value)
  let hasBegun = !everything
  const rows = useRecordList<ReportedTicket & { id: Id }>(() => (hasBegun ? address : ''), { params })

  if (everything) {
    for (const key of CHOSEN)
      watch(
        () => filters.lists[key]!.rows,
        (all) =>
          filters.choose(
            key,
            all.map(({ id }) => id),
          ),
      )
    watch(isReady, (ready) => {
      if (!ready || hasBegun) return
      hasBegun = true
      void rows.readAgain()
    })
  }
  return { filters, range, choice, rows }
}
