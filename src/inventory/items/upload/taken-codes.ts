import { $api } from '@/frame/requests/http'
import { sendAll } from '@/kit/requests/send-all'
import { answerOr } from '@/kit/requests/shared-record'
import { LEVEL_IDS, type BatchItem } from './batch-item'
import type { ExistingItem } from './split-rows'

/** Checks whether other items have one of these bar codes as a vendor's code. If that fails, none counts as taken. */
const isTaken = (items: readonly BatchItem[]) =>
  answerOr(false, async () => {
    const [{ brand, color, packagingunit, ...first }] = items as [BatchItem]
    const { data } = await $api.post('validate_item_combination_and_barcode', {
      ...Object.fromEntries(LEVEL_IDS.map((level) => [level, first[level]])),
      brand: brand || '~~nodata~~',
      colors: color || '~~nodata~~',
      packaging_unit: packagingunit || '~~nodata~~',
      only_code: 'no_only_code',
      vendor_bar_code: '~~nodata~~',
      bar_code: '',
      add_edit: 'Add',
      mstr_id: 0,
      vendorarr_set: items.map(({ barcode }) => barcode),
    })
    return Number(data.vendor_bar_code_product) > 0
  })

const UNKNOWN = {
  division_id: null,
  section_id: null,
  item_category_id: null,
  item_type_id: null,
  item_classification_id: null,
  brand: null,
  colors: null,
}

/**
 * Returns the items added by hand that already have one of these bar codes: `item_mstr_get_all` does not send the
 * codes of vendors. Nothing else is known about these items.
 */
export async function readTaken(items: readonly BatchItem[]): Promise<ExistingItem[]> {
  if (!items.length || !(await isTaken(items))) return []
  const { done } = await sendAll(items, (item) => isTaken([item]))
  return done.flatMap(({ item, answer }) => (answer ? { ...UNKNOWN, bar_code: item.barcode } : []))
}
