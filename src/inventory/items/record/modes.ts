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

/** The differences between the forms of items and of materials. */
export interface ItemMode {
  labels: Labels
  lists: () => LevelLists
  /** Forms that add a missing division or section. */
  forms: { division: QuickAddForm; section: QuickAddForm }
  /** Builds the name from other fields whenever one of them changes. Without it, the user types the name. */
  nameOf?: (item: ItemFields, levels: ItemLevels) => string
  /** Loads the approval levels in their order. */
  readLevels: () => Promise<ItemLevel[]>
  /** Sends a new item for approval. */
  openApproval: (levels: readonly ItemLevel[], id: Id) => Promise<void>
  body: (item: ItemFields) => object
  /** Message that is shown as soon as the item itself is saved. */
  stored?: string
  /** Returns the steps to run after the item itself is saved, in their order. A mode can add others. */
  follow: (steps: { rows: Step[]; approval: Step[] }, item: () => { id: Id; name: string | null }) => Step[]
  /** Null if the item has no units, attributes and so on. `bom` adds a bill of materials. */
  parts: { bom: boolean } | null
}

/** Lists all active records of a table. Items and their masters belong to the whole tenant. */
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
