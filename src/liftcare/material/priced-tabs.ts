/*
 * Holds one list for each approval status, together with the tab that is shown. All lists are
 * built at once, because every tab shows the count of its own list.
 */
import { computed } from 'vue'
import { useRoute } from 'vue-router'
import { useVisitState } from '@/kit/lists/visit-state'
import { readOpened, useScopedList, type ScopedList } from '../lists/scoped-list'
import { PRICED_TABS, type ListedDocument, type PricedTab } from './priced-document'

/** Creates the lists for all approval statuses. The `tab` in the address selects the first one to show. */
export function usePricedTabs(listOf: (tab: PricedTab) => ScopedList<ListedDocument>) {
  const names = Object.keys(PRICED_TABS) as PricedTab[]
  const lists = Object.fromEntries(names.map((name) => [name, useScopedList(listOf(name))])) as Record<
    PricedTab,
    ReturnType<typeof useScopedList<ListedDocument>>
  >
  // A `tab` that is repeated in the address becomes text such as 'pending,approved'. This matches
  // no name, so the default is then 'approved'.
  const asked = String(useRoute().query.tab ?? '')
  return {
    lists,
    tab: useVisitState<PricedTab>('tab', () => names.find((name) => name === asked) ?? 'approved'),
    tabs: computed(() =>
      names.map((value) => ({ value, text: PRICED_TABS[value].text, count: lists[value].list.count })),
    ),
    readAgain: () => readOpened(Object.values(lists)),
  }
}
