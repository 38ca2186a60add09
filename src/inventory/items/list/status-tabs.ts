import { mdiCheckDecagramOutline, mdiFileDocumentEditOutline } from '@mdi/js'
import { decisionPage, type WaitingItem } from '@/approvals/item-decision'
import { readWaitingItems, type InboxRow } from '@/approvals/own-turn'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { useFilteredList } from '@/kit/lists/filtered-list'
import { SERIAL } from '@/kit/lists/record-rows'
import { VIEW, type RowButton } from '@/kit/lists/row-buttons'
import { path } from '@/kit/requests/path'
import { answerOr } from '@/kit/requests/shared-record'
import { sameId } from '@/kit/values/ids'
import { readStored, WAITING } from '../stored-items'
import type { ListedItem } from './item-row'

/** An item that waits for the signed-in user, with the status of this user's own approval. */
export type ItemToApprove = ListedItem & WaitingItem & Pick<InboxRow, 'proc_approved_status'>

/** A tab for items in approval. It lists all of them, regardless of the filters for active items. */
export interface StatusTab<Item extends ListedItem = ListedItem> {
  text: string
  read: () => Promise<readonly Item[]>
  /** The buttons of each row, in the order in which they appear. */
  buttons: () => RowButton<Item>[]
  /** Text for an empty list. */
  empty: string
}

const view = (): RowButton<ListedItem> => ({
  ...VIEW,
  name: 'View Item',
  right: screen_auth('SCRN_ITEM', 'landing'),
  to: ({ id }) => path`/item_mstr/view/${id}`,
})

const RESUBMIT = { name: 'Re-Submit', icon: mdiFileDocumentEditOutline, color: 'warning' } as const

/**
 * Whether the user has put the item on hold. The user can decide if another approver has done so, or if the
 * creator has submitted the item again since.
 */
export const isOnHold = ({ proc_approved_status, approved_status }: ItemToApprove) =>
  proc_approved_status === 'Hold' && approved_status !== 'Reopen'

export type StatusTabName = 'pending' | 'hold' | 'reject'

export const statusTabs: Record<StatusTabName, StatusTab> = {
  pending: {
    text: 'Pending',
    read: () => readStored({ approved_status: WAITING }),
    buttons: () => [view()],
    empty: 'No item is listed as pending',
  },
  hold: {
    text: 'Hold',
    read: () => readStored({ approved_status: ['Hold'] }),
    buttons: () => [
      {
        ...RESUBMIT,
        // Only for the user who created the item.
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
  reject: {
    text: 'Reject',
    read: () => readStored({ approved_status: ['Reject'] }),
    buttons: () => [view()],
    empty: 'No item is rejected',
  },
}

/** Loads the items in the signed-in user's inbox, with their details from the list of items. */
async function readWaiting(): Promise<ItemToApprove[]> {
  const waiting = await readWaitingItems()
  const ids = waiting.map(({ transaction_mstr_id }) => transaction_mstr_id)
  // The user can decide on the items even if their details cannot be loaded.
  const items = ids.length ? await answerOr([], () => readStored({ item_names_id: ids })) : []
  return waiting.map(({ transaction_mstr_id: id, transaction_mstr_name: name, ...row }) => ({
    id,
    name,
    approved_status: row.proc_approved_status,
    ...items.find((item) => sameId(item.id, id)),
    ...row,
  })) as ItemToApprove[]
}

export const toApproveTab: StatusTab<ItemToApprove> = {
  text: 'To Approve',
  read: readWaiting,
  buttons: () => [
    {
      name: 'Decide',
      icon: mdiCheckDecagramOutline,
      color: 'success',
      when: (item) => !isOnHold(item),
      to: (item) => decisionPage(item, ''),
    },
    { ...RESUBMIT, when: isOnHold, to: (item) => decisionPage(item, 'Hold') },
    view(),
  ],
  empty: 'No item is waiting for you',
}

/** Lists the items of a tab, and starts to load them. */
export function useStatusItems<Item extends ListedItem>({ text, read }: StatusTab<Item>) {
  const list = useFilteredList<Item>({
    name: `Items: ${text}`,
    ask: async () => ({ data: { data: [...(await read())] } }),
    filters: [],
    paged: false,
    toRow: (item, index) => ({ ...item, [SERIAL]: index + 1 }),
  })
  void list.read()
  return list
}
