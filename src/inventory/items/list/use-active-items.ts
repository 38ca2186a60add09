import { $api } from '@/frame/requests/http'
import { useFilteredList, type Question } from '@/kit/lists/filtered-list'
import { emptyIfMissing, type ListAnswer } from '@/kit/lists/listed-rows'
import { SERIAL } from '@/kit/lists/record-rows'
import { rowsOrNone } from '@/kit/requests/list-of'
import { universalFilter, type ItemFilter } from '../universal-filter'
import { itemFilters } from './item-filters'
import type { ListedItem } from './item-row'

type Words = ItemFilter & { created?: { from: string | null; to: string | null } | '' }

function bodyOf({ page, size, words }: Question) {
  const { created, ...chosen } = words as Words
  const { from, to } = created || { from: null, to: null }
  return universalFilter({ ...chosen, page, pageSize: size, start_Date: from, end_Date: to })
}

/** Lists the approved, active items page by page. */
export function useActiveItems() {
  /** The filters for which the total is known, and the page last loaded. */
  let counted = { question: '', page: 0 }

  async function ask(question: Question): Promise<ListAnswer<ListedItem>> {
    const body = bodyOf(question)
    const read = () =>
      rowsOrNone<ListedItem>(
        $api.post('/items_mstr_by_universal_filters', { ...body, is_off_set: String(!question.whole) }),
      )
    if (question.whole) {
      // Count the rows themselves: the number of items may have changed since the total was loaded.
      const data = await read()
      return { data: { data, count: data.length } }
    }

    const asked = { question: JSON.stringify({ ...body, page: 0 }), page: body.page }
    // If only the page has changed, the total is still the same.
    const isTurned = asked.question === counted.question && asked.page !== counted.page
    const total = isTurned ? undefined : (await $api.post('/items_mstr_by_universal_count', body)).data.data
    const data = await read()
    counted = asked
    return { data: { data, count: total === undefined ? undefined : Number(total) } }
  }

  return useFilteredList<ListedItem>({
    name: 'Items',
    ask: (question) => emptyIfMissing(ask(question)),
    filters: itemFilters,
    text: { key: 'search_Text_value', none: '' },
    toRow: (item, index) => ({ ...item, [SERIAL]: index + 1 }),
  })
}
