import { $api } from '@/frame/requests/http'
import { runChain } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { wasRejected } from '@/kit/requests/rejections'
import { UnclearError } from '@/kit/requests/save-failure'
import { LEVEL_IDS, pictureFileName } from './batch-item'
import type { UploadItem } from './resolve-row'

/** The rejected items of one upload. The server keeps them until they are corrected or deleted. */
export interface RefusedBatch {
  unique_string: string
  excel_date: string
  temp_excel_date: string
  count: number | string
  data_from: string
}

export const BATCHES = 'in_complete_item_batch_wise'

const DATA_FROM = 'Excel Upload'
const FOUND = [
  ...LEVEL_IDS,
  'only_code',
  'hs_code_id',
  'hs_code_desc',
  'attributelist',
  'uom_details',
  'uom_convertion_details',
] as const

/** Returns the cells of an item as they are in the workbook, with the records that were found for them. */
function keptRow({ cells, itemname, imagelink, ...item }: UploadItem) {
  const found = Object.fromEntries(FOUND.map((name) => [name, Reflect.get(item, name)]))
  const picture = pictureFileName(imagelink)
  return { ...cells, ...found, ItemName: itemname, image_name: picture, image_url: picture }
}

/**
 * Saves the rejected items for correction, and then calls `kept`. If that fails, the user can try again,
 * unless the server rejects the request.
 */
export function keepRefused(items: readonly UploadItem[], kept: () => void): Promise<boolean> {
  const create = createOnce({
    async find({ count }: { count: number }) {
      const batches = listOf<RefusedBatch>(await $api.get(BATCHES))
      return batches
        .filter((batch) => batch.data_from === DATA_FROM && Number(batch.count) === count)
        .map(({ unique_string: id }) => ({ id }))
    },
    async create() {
      const sent = { in_complete_item: items.map(keptRow), data_from: DATA_FROM }
      const { data } = await $api.post('in_complete_item_multiple_insert', sent)
      return { id: data.unique_string as string }
    },
  })
  const amount = items.length === 1 ? '1 refused item' : `${items.length} refused items`
  async function run() {
    try {
      await create({ count: items.length })
      kept()
    } catch (error) {
      if (error instanceof UnclearError)
        throw new UnclearError(error.reason, `${amount} may not have been saved for correction.`)
      if (!wasRejected(error)) throw error
      logFailure('Refused items', error)
    }
  }
  return runChain([{ failure: `${amount} could not be saved for correction.`, run }])
}

export const deleteBatch = (unique_string: string) =>
  $api.get('in_complete_item_to_delete', { params: { unique_string } })
