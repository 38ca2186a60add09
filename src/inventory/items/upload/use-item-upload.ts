import { reactive, ref, shallowRef } from 'vue'
import { askBeforeLeaving } from '@/kit/forms/leaving'
import { global_push_toast } from '@/kit/messages/toast'
import { stopMessage } from '@/kit/requests/chain'
import { logFailure } from '@/kit/requests/log'
import { neededRead } from '@/kit/requests/needed-read'
import { reasonOf } from '@/kit/requests/save-failure'
import { readSheets, SheetError } from '@/kit/values/sheets'
import type { ItemLevel } from '../approval'
import { readItemLevels } from '../read-levels'
import { breathe } from './breathe'
import { readAttributes, readExisting, readMasters } from './read-lists'
import { overlooked } from './overlooked'
import { byNumber } from './by-number'
import { nameApart } from './name-apart'
import { keepRefused } from './refused-batches'
import { readItems, uploadLists, type UploadItem, type UploadLists } from './resolve-row'
import { isSameItem, splitRows, TOLD_APART, type ExistingItem } from './split-rows'
import { batchOf } from './store-batch'
import { noTotals } from './store-parts'
import { readTaken } from './taken-codes'
import { hasRepeatedNumber, missingHeadings, SHEETS } from './workbook'

/** Imports items from workbooks. Valid ones are saved, and the others are kept for correction. */
export function useItemUpload() {
  const lists = shallowRef<UploadLists & { approval: ItemLevel[] }>()
  const existing = shallowRef<readonly ExistingItem[]>([])
  /** Must be loaded first, or names match nothing, and items are saved twice or without approval. */
  const reads = {
    lists: neededRead(async () => {
      const [masters, attributes, approval] = await Promise.all([
        readMasters(),
        readAttributes(),
        readItemLevels(),
      ])
      lists.value = { ...uploadLists(masters, attributes), approval }
    }),
    existing: neededRead(async () => (existing.value = await readExisting())),
  }

  const totals = reactive(noTotals())
  /** What is being done right now. Empty if nothing is. */
  const step = ref('')
  const refusal = ref('')
  /** The rejected items of the last workbook, and whether the server keeps them for correction. */
  const refused = ref<{ amount: number; reasons: string[]; areKept: boolean } | null>(null)
  /** Messages about everything in the workbook that is ignored. */
  const hints = ref<string[]>([])
  /** Items that are not saved yet, or not with everything that belongs to them. */
  const unfinished = shallowRef<{ batch: ReturnType<typeof batchOf>; message: string } | null>(null)
  askBeforeLeaving(() => Boolean(step.value || unfinished.value))

  function finish() {
    unfinished.value = null
    void reads.existing.again()
  }

  async function read(file: File): Promise<UploadItem[]> {
    const sheets = await readSheets(file, SHEETS)
    refusal.value = missingHeadings(sheets, lists.value!.attributes)
    if (refusal.value) return []
    if (hasRepeatedNumber(sheets[0]!)) {
      global_push_toast('error', `Item Sno Number is repeated in ${sheets[0]!.name} Worksheet`)
      return []
    }
    await breathe()
    const items = readItems(sheets, lists.value!)
    hints.value = overlooked(sheets, items, lists.value!.attributes)
    return items
  }

  async function save(batch: ReturnType<typeof batchOf>) {
    const stop = await batch.run()
    if (stop) unfinished.value = { batch, message: stopMessage(stop) }
    else finish()
  }

  function keep({ refused: items, reasons }: ReturnType<typeof splitRows<UploadItem>>) {
    const told = [...new Set(reasons.values())].flatMap((reason) =>
      byNumber(
        reason,
        items.filter((item) => reasons.get(item) === reason),
        Infinity,
      ).map((text) => (isSameItem(reason) ? `${text} ${TOLD_APART}` : text)),
    )
    const own = reactive({ amount: items.length, reasons: told, areKept: false })
    refused.value = own
    return keepRefused(items, () => (own.areKept = true))
  }

  async function take(file: File) {
    step.value = `Reading ${file.name}`
    refused.value = null
    hints.value = []
    await breathe()
    const items = await read(file)
    await breathe()
    // Others may have added some of these items since the page was opened.
    if (items.length) existing.value = await readExisting()
    let split = splitRows(items, existing.value)
    const taken = await readTaken(split.savable)
    if (taken.length) split = splitRows(items, [...existing.value, ...taken])
    const { savable } = split
    nameApart(savable, items, existing.value, lists.value!)
    const kept = split.refused.length ? keep(split) : true
    if (savable.length) {
      step.value = `Saving ${savable.length === 1 ? '1 item' : `${savable.length} items`}`
      await save(batchOf({ items: savable, levels: lists.value!.approval, totals }))
    }
    await kept
  }

  const isReady = () => Object.values(reads).every(({ state }) => state === 'done') && !unfinished.value

  /** Runs one action at a time. Does nothing if another one is running. */
  async function work(run: () => Promise<void>) {
    if (step.value) return
    step.value = 'Saving what is missing'
    try {
      await run()
    } catch (error) {
      logFailure('Item upload', error)
      if (error instanceof SheetError) refusal.value = `Invalid Sheet Name. ${error.message}`
      else global_push_toast('error', `Nothing was uploaded. ${reasonOf(error)}`)
    } finally {
      step.value = ''
    }
  }

  return {
    lists,
    reads,
    totals,
    step,
    refusal,
    refused,
    hints,
    unfinished,
    isReady,
    upload: async (file: File) => isReady() && work(() => take(file)),
    goOn: () => work(() => save(unfinished.value!.batch)),
    /** Leaves the items as they are. The user can complete them in their forms. */
    giveUp: finish,
  }
}
