import { computed, reactive, ref, watch } from 'vue'
import type { Filters } from '@/frame/filters/filter-levels'
import { session } from '@/frame/session/session'
import { useListedRows } from '@/kit/lists/listed-rows'
import { firstQuery, type ListQuery } from '@/kit/lists/record-rows'
import { asList } from '../place-levels'
import { readReport, type ReportParams } from './read-report'
import { payeeOf, type ReportRow } from './report-row'
import type { Reportees } from './use-reportees'

export interface ReportSource<Row> {
  address: string
  /** The keys of the filters to send. */
  asks: readonly string[]
  /** Whether the server does the paging and searching. Its responses then also include all rows. */
  paged?: boolean
  /** Whether the export contains the rows exactly as the server sent them. */
  asDelivered?: boolean
  /** Whether the report covers everyone whose amounts the user may see, instead of only their reportees. */
  ofAll?: boolean
  /** Whether all years are loaded at first, instead of only the current one. */
  anyYear?: boolean
  /** Runs before the first request, which waits for it. It must not throw. */
  before?: () => Promise<unknown>
  /** Parameters that are sent with every request. */
  fixed?: Record<string, unknown>
  toRow: (stored: object, index: number) => Row
}

/** Shown before anything is loaded, when it is not known yet whether something was earned. */
export const NOT_ASKED = 'Choose whose amounts to see, then press "Search"'

/** Loads the rows of a report. By default, it covers the user and everyone below them. */
export function useReport<Row extends ReportRow>(
  source: ReportSource<Row>,
  filters: Filters,
  reportees: Reportees,
) {
  const { show, ...listed } = useListedRows<object, Row>(source.address, source.toRow)
  let delivered: object[] = []
  const year = ref<string | null>(null)
  const query = ref<ListQuery>(firstQuery())

  const question = (): ReportParams => {
    const chosen = filters.choices.employee_id
    const below = reportees.ids.length && !source.ofAll ? reportees.ids : 'no_employee_id'
    return {
      entity_id: session.text('ENTITY_ID'),
      ...Object.fromEntries(source.asks.map((key) => [key, filters.words[key] ?? `no_${key}`])),
      ...(filters.words.kpi_id ? { kpi_id: asList(filters.words.kpi_id) } : {}),
      // Always names the chosen employees: not all of them need to be reportees.
      employee_id: chosen?.length ? chosen : below,
      logged_emp_id: reportees.logged_emp_id,
      selected_curr_finyear: year.value ?? 'no_selected_curr_finyear',
      ...source.fixed,
    }
  }

  const line = computed(() => new Set(reportees.own.rows.map(({ id }) => Number(id))))
  /** Whether a row belongs to the user or to someone below them. */
  const isOfLine = (row: ReportRow) => line.value.has(Number(payeeOf(row)))

  /** Whether anything was requested. If employees or months are missing, the user has to search first. */
  const isAsked = ref(false)
  let newest: ReportParams
  /** The parameters with which the displayed rows were loaded, including the page. */
  let answered: ReportParams
  async function read() {
    isAsked.value = true
    const asked = (newest = question())
    const { page, size, search } = query.value
    const paging = { inc_table_search: search.trim() || 'no_inc_table_search', page, size }
    const params = { ...asked, ...(source.paged ? paging : {}) }
    await show(
      readReport(source.address, params).then(({ data, total_data }) => {
        if (asked === newest) {
          answered = params
          delivered = (source.paged ? total_data : data) ?? delivered
        }
        return { data: { data, count: Math.max(delivered.length, data.length) } }
      }),
    )
  }
  /** Loads the first page with the chosen filters. */
  function search() {
    query.value.page = 1
    return read()
  }
  /** Returns the rows of all pages. */
  const allRows = () => delivered.map(source.toRow)
  const exportedRows = () => (source.asDelivered ? (delivered as Row[]) : allRows())

  /** Returns the displayed rows as they are saved now. */
  const peek = async () => (await readReport(source.address, answered)).data.map(source.toRow)

  // Loads the report once the reportees and the current year are known.
  watch(
    () => reportees.isReady,
    async (ready) => {
      if (!ready) return
      isAsked.value = true
      if (!source.anyYear) year.value ??= reportees.currentYear
      await source.before?.()
      void read()
    },
    { immediate: true },
  )

  /** Applies a change of page, page size or search text. */
  async function follow(next: ListQuery) {
    query.value = next
    if (source.paged) await read()
  }

  return reactive({
    ...listed,
    isOfLine,
    reading: computed(() => listed.reading.value && (isAsked.value || reportees.isPending)),
    failed: computed(() => listed.failed.value || (!isAsked.value && reportees.months.failed)),
    allRows,
    exportedRows,
    year,
    chooseYear: (chosen: string | null) => void (year.value = chosen),
    query,
    follow,
    search,
    read,
    readAgain: read,
    peek,
    paged: Boolean(source.paged),
    text: computed(() => query.value.search),
    type: (text: string) => void (query.value.search = text),
  })
}
