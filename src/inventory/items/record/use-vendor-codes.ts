import { isAxiosError } from 'axios'
import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { wasRejected } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/send-all'
import { sameId, type Id } from '@/kit/values/ids'
import { sharedRows, type ReadRows } from './shared-rows'

interface VendorCode {
  id: Id
  bar_code: string
  item_mstr_id: Id
}

const readCodes = async (item: Id) =>
  listOf<VendorCode>(
    await $api.get('item_vendor_product_code', { params: { active: true, item_mstr_id: item } }),
  ).filter(({ item_mstr_id }) => sameId(item_mstr_id, item))

export type VendorCodesModel = ReturnType<typeof useVendorCodes>

/** The codes under which vendors sell an item. */
export function useVendorCodes(item: () => Id | null) {
  /** Whether the item has saved codes. */
  let isStored = false

  async function read() {
    const id = item()
    const codes = id ? (await readCodes(id)).map(({ bar_code }) => bar_code) : []
    isStored = codes.length > 0
    return { codes }
  }
  /** Opens an empty list with a note if the server does not return the saved codes. */
  function openEmpty(error: unknown) {
    if (model.reading.state === 'done' || !isAxiosError(error) || !error.response) throw error
    logFailure('Vendor codes', error)
    model.isUnread = true
    return { codes: [] }
  }

  const shared: ReadRows = sharedRows({
    name: 'the vendor codes',
    read: () => read().catch(openEmpty),
    held: () => ({ codes: model.codes }),
    take: ({ codes }) => void (model.rows = codes.map((bar_code) => ({ bar_code }))),
  })
  const model = reactive({
    rows: [] as { bar_code: string }[],
    /** Whether the saved codes could not be loaded. New codes then replace them. */
    isUnread: false,
    ...shared,
    refresh: async () => void (model.isUnread || (await shared.refresh())),

    /** The codes that are filled in. */
    get codes(): string[] {
      return model.rows.map(({ bar_code }) => bar_code).filter(Boolean)
    },
    bodies: (id: Id | null) => model.codes.map((bar_code) => ({ bar_code, item_mstr_id: id })),

    /**
     * Runs after the codes were saved. An empty list does not change the saved codes, so they are inactivated
     * one by one.
     */
    async stored(id: Id) {
      if (isStored && model.reading.state === 'done' && !model.codes.length) await switchOff(id)
      isStored = model.codes.length > 0
    },
  })
  return model
}

/** Inactivates all codes of an item. If the server rejects this, the user is told, but the save continues. */
async function switchOff(item: Id) {
  try {
    await sendEach(await readCodes(item), ({ id }) =>
      $api.put(path`item_vendor_product_code/${id}/inactivate`, {}),
    )
  } catch (error) {
    if (!wasRejected(error)) throw error
    logFailure('Vendor codes', error)
    global_push_toast('error', 'The vendor codes could not be removed. The item still has them.')
  }
}
