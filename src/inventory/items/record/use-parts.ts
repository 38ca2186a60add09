import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { NeededRead } from '@/kit/requests/needed-read'
import type { Id } from '@/kit/values/ids'
import { detailRows } from '../detail-rows'
import { placeBodies } from '../storage'
import { useItemAttributes } from './use-attributes'
import { useItemBom } from './use-bom'
import { useItemPlaces } from './use-places'
import { useItemUnits } from './use-units'
import { useVendorCodes } from './use-vendor-codes'

/** Everything that belongs to an item and is saved after it. `made.bom` adds what a material is made of. */
export function useItemParts(opened: Id | null, made: { bom: boolean }) {
  /** The item whose rows are shown. Null while a new item is entered. */
  let shown = opened
  const item = () => shown
  const units = useItemUnits(item, { qzv_flag: session.text('IS_QZV_FLAG_GLOBAL') === 'QZV' })
  const attributes = useItemAttributes(item)
  const places = useItemPlaces(item)
  const vendorCodes = useVendorCodes(item)
  const shared = [units, attributes, places, vendorCodes]
  const bom = made.bom ? useItemBom() : undefined

  /** Rows that were not loaded are sent as an empty list. The server then keeps the saved ones. */
  const ifRead = ({ reading }: { reading: NeededRead }, rows: () => readonly object[]) =>
    reading.state === 'done' ? rows() : []

  return reactive({
    units,
    attributes,
    places,
    vendorCodes,
    bom,

    rows: (id: Id | null) =>
      detailRows(id, {
        item_uom: ifRead(units, () => units.Uomsubmit_return_data(id)),
        item_uom_conversions: ifRead(units, () => units.UomConvertionssubmit_return_data(id)),
        item_mstr_attribute: ifRead(attributes, () => attributes.AttributesValuesubmit_return_data(id)),
        item_vendor_product_code: ifRead(vendorCodes, () => vendorCodes.bodies(id)),
        year_mark_space: ifRead(places, () => placeBodies(places.yms_dataSet, id)),
        ...(bom && { item_mstr_bom: bom.BomValuesSubmitReturnData(id) }),
      }),

    /** Merges what others have changed since the item was opened. */
    refresh: async () => shown && void (await Promise.all(shared.map((part) => part.refresh()))),

    /** Reloads what belongs to a saved item. */
    async reopen(id: Id) {
      shown = id
      await Promise.all(shared.map(({ reading }) => reading.again()))
    },

    async store(id: Id, rows: unknown) {
      await $api.post('all_items_dtls_multiple_insert', rows)
      await vendorCodes.stored(id)
    },
  })
}
