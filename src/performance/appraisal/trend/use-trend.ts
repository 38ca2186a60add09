import { watch } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { useFilteredList, type ListFilter } from '@/kit/lists/filtered-list'
import { listOf } from '@/kit/requests/list-of'
import { ifFound } from '@/kit/requests/rejections'
import { yearOf, yearsAround } from '../../year/appraisal-year'
import { useMonths } from '../../year/use-months'

const word = (key: string, label: string): ListFilter => ({ key, label, none: `no_${key}`, single: true })

/** Loads a trend page by page. Responses also include all rows, which are kept for the export. */
export function useTrend<Row>(address: string, filters: [key: string, label: string][]) {
  let all: Row[] = []
  const list = useFilteredList<Row>({
    name: address,
    filters: [...filters.map(([key, label]) => word(key, label)), word('year_id', 'Choose Year')],
    text: { key: 'at_search', none: 'no_at_search' },
    async ask({ page, size, words }) {
      const params = { ...words, entity_id: session.text('ENTITY_ID'), page, size }
      const answer = await ifFound($tenant.get(address, { params }))
      if (!answer) all = []
      const rows = answer ? listOf<Row>(answer) : []
      // If a response does not include all rows, the previous ones are kept.
      all = answer?.data.total_data ?? all
      return { data: { data: rows, count: Math.max(all.length, rows.length) } }
    },
    // An employee can have several rows, so each row gets its own key.
    toRow: (row, place) => ({ ...row, place: `row ${place}` }),
  })
  const months = useMonths()
  watch(
    () => months.rows,
    (rows) => {
      if (rows.length < 12) return
      list.chosen.year_id ??= yearOf(new Date(), rows)
      void list.read()
    },
  )
  function chooseYear(year: string) {
    list.chosen.year_id = year
    return list.search()
  }
  return { list, months, chooseYear, years: yearsAround(new Date(), 2, 2), allRows: () => all }
}
