import { reactive } from 'vue'
import { $api } from '@/frame/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/requests'
import type { Id } from '@/kit/values/ids'
import { sharedRows, type ReadRows } from './shared-rows'

interface VendorCode {
  id: Id
  bar_code: string
}

const readCodes = async (item: Id) =>
  listOf<VendorCode>(
    await $api.get('item_vendor_product_code', { params: { active: true, item_mstr_id: item } }),
  )

export type VendorCodesModel = ReturnType<typeof useVendorCodes>

/** The codes under which vendors sell an item. */
export function useVendorCodes(item: Id | null) {
  /** Whether any are stored. */
  let isStored = false
  const shared: ReadRows = sharedRows({
    name: 'the vendor codes',
    async read() {
      const codes = item ? (await readCodes(item)).map(({ bar_code }) => bar_code) : []
      isStored = codes.length > 0
      return { codes }
    },
    held: () => ({ codes: model.codes }),
    take: ({ codes }) => void (model.rows = codes.map((bar_code) => ({ bar_code }))),
  })
  const model = reactive({
    rows: [] as { bar_code: string }[],
    ...shared,

    /** Those that are filled in. */
    get codes(): string[] {
      return model.rows.map(({ bar_code }) => bar_code).filter(Boolean)
    },
    bodies: (id: Id | null) => model.codes.map((bar_code) => ({ bar_code, item_mstr_id: id })),

    /** The present ones have been stored. An empty list changes nothing: then the old ones are switched off one by one. */
    async stored(id: Id) {
      if (isStored && model.reading.state === 'done' && !model.codes.length)
        await sendEach(await readCodes(id), (code) =>
          $api.put(path`item_vendor_product_code/${code.id}/inactivate`, {}),
        )
      isStored = model.codes.length > 0
    },
  })
  return model
}
