/*
 * Builds the steps that complete a batch once its items are saved: approval, pictures, attributes,
 * units and conversions. The steps get the ids of the saved items through one shared map and read
 * it when they run, not when they are built. Where a step has `isStored`, this asks the server
 * about the first item only, which stands for the whole batch because its rows are sent in a
 * single request. Row counts are added to `totals`, which the caller passes in and keeps across
 * batches.
 */
import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { isBlank, type Id } from '@/kit/values/ids'
import { approvalRows, type ItemLevel } from '../approval'
import type { Attribute } from '../attributes'
import { signedIn } from '../creator'
import { hasApprovers } from '../stored-items'
import { partBodies, type StoredIds } from './batch-bodies'
import { saysNothing, type BatchItem } from './batch-item'

/** Returns counters for what is saved while the page is open. */
export const noTotals = () => ({ items: 0, attributes: 0, units: 0, conversions: 0 })

export type Totals = ReturnType<typeof noTotals>

/**
 * Shows nothing for an amount of 0, because `&&` stops there.
 */
const tell = (amount: number, what: string) => amount && global_push_toast('success', `${amount} ${what}`)

/**
 * Gives undefined if there are no rows, and null if the first row has no id.
 */
const firstItem = (rows: readonly { item_mstr_id: Id | null }[]) => rows[0]?.item_mstr_id

/** Returns the step that sends the items of a batch for approval. */
export const approvalStep = (ids: StoredIds, levels: () => readonly ItemLevel[]): Step => ({
  failure: 'They have not been sent for approval.',
  // Needs at least one id in the map. The first is the one that was added first.
  isStored: () => hasApprovers([...ids.values()][0]!),
  async run() {
    // The levels are read at this point, so the step uses those in force when it runs. If they
    // give no rows, nothing is sent.
    const approval_process = approvalRows(levels(), [...ids.values()], signedIn())
    if (approval_process.length === 0) return
    const sent = { approval_process, transaction_type: 'ItemMaster' }
    const { data } = await $api.post('approval_process__multiple_insert', sent)
    // Counts the items, not the approval rows that were sent.
    if (data.status === 'success') tell(ids.size, 'Item Going To Be Approval Process')
  },
})

/** Returns the steps that save the pictures, attributes, units and conversions of a batch. */
export function partSteps(items: readonly BatchItem[], ids: StoredIds, totals: Totals): Step[] {
  // A function, so that each call builds the rows from the ids known by then.
  const rows = () => partBodies(items, ids, signedIn())

  /** After a lost response, the rows of the first item show whether all rows were saved. */
  const areSaved = (kind: keyof ReturnType<typeof rows>, address: string, isRow: (row: never) => boolean) =>
    async function () {
      const item_mstrs_id = firstItem(rows()[kind])
      // Without an item to ask about, nothing can count as saved, so the answer is false and no
      // request is made.
      if (!item_mstrs_id) return false
      const saved = rowsOrNone<never>($api.get(`${address}?active=true`, { params: { item_mstrs_id } }))
      return (await saved).some(isRow)
    }

  return [
    {
      failure: 'Their pictures are missing.',
      async run() {
        const sent = items.filter(({ sno }) => ids.has(sno)).map(({ imagelink }) => imagelink)
        // Each link is sent once, even if several items share it: links A, A and B give two
        // addresses, and the message says 2.
        const imageUrl = [...new Set(sent)].filter((link) => !saysNothing(link))
        if (imageUrl.length === 0) return
        const { data } = await $api.post('bulk_image_upload_url', { imageUrl })
        if (data.status === 'success') tell(imageUrl.length, 'Item Master Images Saved Successfully')
      },
    },
    {
      failure: 'Their attributes are missing.',
      isStored: areSaved(
        'attributes',
        'attribute_lookup_type_by_item_mstr',
        ({ attribute_list_id, attribute_text }: Attribute) =>
          !isBlank(attribute_list_id) || !isBlank(attribute_text),
      ),
      async run() {
        const item_mstr_attribute = rows().attributes
        if (item_mstr_attribute.length === 0) return
        await $api.post('item_mstr_attribute_multiple_insert', { item_mstr_attribute })
        // The message shows the sum for the open page: after 5 attributes from an earlier batch, 3
        // more give 8. If the request throws, the sum stays as it was.
        totals.attributes += item_mstr_attribute.length
        tell(totals.attributes, 'Item Attributes Saved Successfully')
      },
    },
    {
      failure: 'Their units are missing.',
      isStored: areSaved('units', 'item_uom_to_item_mstr_data', () => true),
      async run() {
        const item_uom = rows().units
        await $api.post('item_uom_multiple_insert', { item_uom })
        totals.units += item_uom.length
        // Checks the rows of this batch, not the sum. Otherwise a batch without units would
        // announce the sum of earlier ones again.
        if (item_uom.length) tell(totals.units, 'Item Uom Details Saved Successfully')
      },
    },
    {
      failure: 'The conversions of their units are missing.',
      isStored: areSaved('conversions', 'item_uom_conversions_to_item_mstr_data', () => true),
      async run() {
        const item_uom_conversions = rows().conversions
        await $api.post('item_uom_conversions_multiple_insert', { item_uom_conversions })
        totals.conversions += item_uom_conversions.length
        if (item_uom_conversions.length)
          tell(totals.conversions, 'Item Uom Convertions Details Saved Successfully')
      },
    },
  ]
}
