import { computed, reactive, ref, watch } from 'vue'
import type { Filters } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { useListedRows } from '@/kit/lists/listed-rows'
import { firstQuery, type ListQuery } from '@/kit/lists/record-rows'
import { listOf } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import { asList, isChosen } from '../place-levels'
import { payeeOf, type ReportRow } from './report-row'
import type { Reportees } from './use-reportees'

export interface ReportSource<Row> {
  address: string
  /** The choices that are sent, by the names of their levels. */
  asks: readonly string[]
  /** The back end makes the pages and searches; all rows come along. */
  paged?: boolean
  /** The workbook holds the rows as they came. */
  asDelivered?: boolean
  /** The rows of whole years are read at first, not those of the current one. */
  anyYear?: boolean
  /** What has to end before the first question, however it ends. */
  before?: () => Promise<unknown>
  /** What goes with every question. */
  fixed?: Record<string, unknown>
  toRow: (stored: object, index: number) => Row
}

/** Said while nothing has been asked for: that is not the same as nothing earned. */
export const NOT_ASKED = 'Choose whose amounts to see, then press "Search"'

/** The rows of a report, read for the people below the user unless others are chosen. */
export function useReport<Row extends ReportRow>(
  source: ReportSource<Row>,
  filters: Filters,
  reportees: Reportees,
) {
  const { show, ...listed } = useListedRows<object, Row>(source.address, source.toRow)
  let delivered: object[] = []
  const year = ref<string | null>(null)
  const query = ref<ListQuery>(firstQuery())

  const question = () => {
    const { employee_id } = filters.words
    const below = reportees.ids.length ? reportees.ids : 'no_employee_id'
    return {
      entity_id: session.text('ENTITY_ID'),
      ...Object.fromEntries(source.asks.map((key) => [key, filters.words[key] ?? `no_${key}`])),
      ...(filters.words.kpi_id ? { kpi_id: asList(filters.words.kpi_id) } : {}),
      employee_id: isChosen(employee_id) ? (employee_id as Id[]) : below,
      logged_emp_id: reportees.logged_emp_id,
      selected_curr_finyear: year.value ?? 'no_selected_curr_finyear',
      ...source.fixed,
    }
  }

  const line = computed(() => new Set(reportees.own.rows.map(({ id }) => Number(id))))
  /** Whether a row is about the user or somebody below. */
  const isOfLine = (row: ReportRow) => line.value.has(Number(payeeOf(row)))

  /** Without people and months nothing is asked until the user does. */
  const isAsked = ref(false)
  let newest: object = {}
  /** What was asked for the rows that are shown, with their page. */
  let answered: object = {}
  async function read() {
    isAsked.value = true
    const asked = (newest = question())
    const { page, size, search } = query.value
    const paging = { inc_table_search: search.trim() || 'no_inc_table_search', page, size }
    const params = { ...asked, ...(source.paged ? paging : {}) }
    await show(
      $tenant.get<{ total_data?: object[] }>(source.address, { params }).then((answer) => {
        const data = listOf<object>(answer)
        if (asked === newest) {
          answered = params
          delivered = (source.paged ? answer.data.total_data : data) ?? delivered
        }
        return { data: { data, count: Math.max(delivered.length, data.length) } }
      }),
    )
  }
  /** The rows of all pages. */
  const allRows = () => (source.asDelivered ? delivered : delivered.map(source.toRow)) as Row[]

  /** The rows that are shown as they are stored now. */
  const peek = async () =>
    listOf<object>(await $tenant.get(source.address, { params: answered })).map(source.toRow)

  // The first question names the people below, once they are known, and the current year where it asks for one.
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

  /** Follows a change of page, size or text. */
  async function follow(next: ListQuery) {
    query.value = next
    if (source.paged) await read()
  }

  return reactive({
    ...listed,
    isOfLine,
    omitsFormer: computed(() => reportees.omitsFormer),
    reading: computed(() => listed.reading.value && (isAsked.value || reportees.isPending)),
    failed: computed(() => listed.failed.value || (!isAsked.value && reportees.months.failed)),
    allRows,
    year,
    chooseYear: (chosen: string | null) => void (year.value = chosen),
    query,
    follow,
    read,
    readAgain: read,
    peek,
    paged: Boolean(source.paged),
    text: computed(() => query.value.search),
    type: (text: string) => void (query.value.search = text),
  })
}
