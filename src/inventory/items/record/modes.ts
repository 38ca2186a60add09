import { $api } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import type { QuickAddForm } from '@/kit/fields/QuickAddPick.vue'
import { global_push_toast } from '@/kit/messages/toast'
import type { Step } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import { approvalRows, type ItemLevel } from '../approval'
import { signedIn } from '../creator'
import { readItemLevels } from '../read-levels'
import { itemBody, type ItemFields } from './item'
import { LABELS, type Labels } from './labels'
import { DivisionAddEdit, SectionsAddEdit } from './quick-adds'
import type { ItemLevels, LevelLists } from './use-levels'

/** What tells the forms of an item apart: they share everything else. */
export interface ItemMode {
  labels: Labels
  lists: () => LevelLists
  /** How a missing division or section is added. */
  forms: { division: QuickAddForm; section: QuickAddForm }
  /** Names the item after its parts, whenever one of them changes. Without it the name is typed. */
  nameOf?: (item: ItemFields, levels: ItemLevels) => string
  /** The levels of approval, in their order. */
  readLevels: () => Promise<ItemLevel[]>
  /** Sends a new item into approval. */
  openApproval: (levels: readonly ItemLevel[], id: Id) => Promise<void>
  body: (item: ItemFields) => object
  /** Said as soon as the item itself is stored. */
  stored?: string
  /** What is stored behind a new item, in its order: its rows, its approval, and what else there is. */
  follow: (steps: { rows: Step[]; approval: Step[] }, item: () => { id: Id; name: string | null }) => Step[]
  /** Whether units, attributes and the like are kept of it, and what it is made of. */
  parts: { bom: boolean } | null
}

/** All active records of a table; items and what is around them belong to the whole tenant. */
export const all = <Row>(table: string) => useRecordList<Row>(`${table}?active=true`, { client: $api })

export const itemMode = (): ItemMode => ({
  labels: LABELS,
  lists: () => ({
    divisions: all('spare_group_master'),
    sections: all('spare_parts_master'),
    categories: all('item_category'),
    types: all('item_type'),
    classifications: all('item_classification'),
    hsCodes: all('hs_code'),
    settings: all('item_code_setting'),
  }),
  forms: { division: DivisionAddEdit, section: SectionsAddEdit },
  readLevels: readItemLevels,
  async openApproval(levels, id) {
    const approval_process = approvalRows(levels, [id], signedIn())
    if (!approval_process.length) return
    await $api.post('approval_process__multiple_insert', { approval_process, transaction_type: 'ItemMaster' })
    global_push_toast('success', '1 Item Going To Be Approval Process')
  },
  body: itemBody,
  stored: 'Item Saved Successfully',
  follow: ({ rows, approval }) => [...rows, ...approval],
  parts: { bom: false },
})
