import { shallowRef, watch } from 'vue'
import { filterAsync } from '@/kit/requests/send-all'
import { answerOr } from '@/kit/requests/shared-record'
import { is_Authorization_need } from './need'
import { statusTabs, toApproveTab } from './status-tabs'

const all = Object.entries({ ...statusTabs, to_approve: toApproveTab }).map(([value, { text, read }]) => ({
  value,
  text,
  read,
}))

/**
 * Returns the tabs for items in approval. If there are no longer any approvers, tabs without items are left out.
 */
export function useApprovalTabs() {
  const tabs = shallowRef(all)
  watch(is_Authorization_need('ItemMaster'), async () => {
    tabs.value = await filterAsync(all, ({ read }) => answerOr(true, async () => (await read()).length > 0))
  })
  return tabs
}
