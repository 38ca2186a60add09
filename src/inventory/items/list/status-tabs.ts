import { mdiCheckDecagramOutline, mdiFileDocumentEditOutline } from '@mdi/js'
import { $api } from '@/frame/http'
import { screen_auth } from '@/frame/rights'
import { session } from '@/frame/session'
import { useFilteredList } from '@/kit/lists/filtered-list'
import { SERIAL } from '@/kit/lists/record-rows'
import { VIEW, type RowButton } from '@/kit/lists/row-buttons'
import { path } from '@/kit/requests/path'
import { sameId } from '@/kit/values/ids'
import { decisionPage, type WaitingItem } from '../decisions'
import { universalFilter } from '../universal-filter'
import type { ListedItem } from './item-row'

/** An item that waits for the signed-in user. */
export type ItemToApprove = ListedItem & WaitingItem

/** A tab of items in some states of approval; they come whole, whatever is chosen in the list of those in use. */
export interface StatusTab<Item extends ListedItem = ListedItem> {
  text: string
  states: readonly string[]
  /** Only what waits for the signed-in user. */
  to_approve?: true
  /** In the order in which they stand. */
  buttons: () => RowButton<Item>[]
  /** Said when there are none. */
  empty: string
}

const view = (): RowButton<ListedItem> => ({
  ...{ ...VIEW, name: 'View Item', right: screen_auth('SCRN_ITEM', 'landing') },
  to: ({ id }) => path`/item_mstr/view/${id}`,
})

const RESUBMIT = { name: 'Re-Submit', icon: mdiFileDocumentEditOutline, color: 'warning' } as const

export const isOnHold = ({ approved_status }: ListedItem) => approved_status === 'Hold'

export const statusTabs: Record<'pending' | 'hold' | 'reject', StatusTab> = {
  pending: {
    text: 'Pending',
    states: ['Open', 'Reopen'],
    buttons: () => [view()],
    empty: 'No item waits for approval',
  },
  hold: {
    text: 'Hold',
    states: ['Hold'],
    buttons: () => [
      {
        ...RESUBMIT,
        // Whoever has added it.
        when: ({ created_by }) => sameId(created_by, session.number('USER_ID')),
        to: ({ id }) => ({
          path: path`/item_mstr/edit/${id}`,
          query: { NormalStatusToUpdate: 'HoldToReSumbit' },
        }),
      },
      view(),
    ],
    empty: 'No item is on hold',
  },
  reject: { text: 'Reject', states: ['Reject'], buttons: () => [view()], empty: 'No item is rejected' },
}

export const toApproveTab: StatusTab<ItemToApprove> = {
  text: 'To Approve',
  states: ['Open', 'Reopen', 'Hold'],
  to_approve: true,
  buttons: () => [
    {
      ...{ name: 'Decide', icon: mdiCheckDecagramOutline, color: 'success' },
      when: (item) => !isOnHold(item),
      to: (item) => decisionPage(item, ''),
    },
    { ...RESUBMIT, when: isOnHold, to: (item) => decisionPage(item, 'Hold') },
    view(),
  ],
  empty: 'No item waits for you',
}

/** The items of such a tab; they are read at once. */
export function useStatusItems<Item extends ListedItem>({ text, states, to_approve }: StatusTab<Item>) {
  const question = { ...universalFilter({ approved_status: states, to_approve }), is_off_set: 'false' }
  const list = useFilteredList<Item>({
    name: `Items: ${text}`,
    ask: () => $api.post('/items_mstr_by_universal_filters', question),
    filters: [],
    paged: false,
    toRow: (item, index) => ({ ...item, [SERIAL]: index + 1 }),
  })
  void list.read()
  return list
}
