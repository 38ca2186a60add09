import { computed, reactive, ref, shallowRef } from 'vue'
import { $api } from '@/frame/requests/http'
import { askBeforeLeaving } from '@/kit/forms/leaving'
import { listOf } from '@/kit/requests/list-of'
import { neededRead } from '@/kit/requests/needed-read'
import { useWriting } from '@/kit/requests/writing'
import { readItemLevels } from '../../read-levels'
import type { BatchItem } from '../batch-item'
import { readExisting, readMasters, type Masters } from '../read-lists'
import { deleteBatch } from '../refused-batches'
import { batchOf } from '../store-batch'
import { noTotals } from '../store-parts'
import { readTaken } from '../taken-codes'
import { checkBatch } from './check-batch'
import { useCorrectedItems, type CorrectedItem } from './corrected-item'

interface Opened {
  masters: Masters
  together: ReturnType<typeof useCorrectedItems>
  batch: ReturnType<typeof batchOf>
}

/** Loads the rejected items of an upload, and saves them together after their correction. */
export function useCorrection(unique_string: string) {
  const items = ref<CorrectedItem[]>([])
  const opened = shallowRef<Opened>()

  const reading = neededRead(async () => {
    const address = 'in_complete_item_to_unique_string_wise'
    const [masters, levels, stored] = await Promise.all([
      readMasters(),
      readItemLevels(),
      $api.get(address, { params: { unique_string } }).then(listOf<BatchItem>),
    ])
    const together = useCorrectedItems(masters)
    items.value = stored.map(together.opened)
    const last = {
      failure: 'The items are saved, but are still in the list of refused items.',
      run: () => deleteBatch(unique_string),
    }
    const batch = batchOf({ items: items.value, levels, totals: reactive(noTotals()), last: [last] })
    opened.value = { masters, together, batch }
  })

  /** Whether the user has changed anything. No change is saved until all items are saved together. */
  const isTouched = ref(false)
  /** Whether some items are already saved. The others can no longer be changed until they are saved too. */
  const isLocked = ref(false)
  askBeforeLeaving(() => isTouched.value || isLocked.value)

  const fault = ref('')
  const { busy, write } = useWriting('Correction of refused items')

  /** Returns whether everything was saved. */
  async function save(): Promise<boolean> {
    const { batch } = opened.value!
    fault.value = ''
    const isDone = await write(async () => {
      // Someone else may have saved such items in the meantime, possibly from the same upload.
      if (!isLocked.value)
        fault.value =
          checkBatch(items.value, await readExisting()) ||
          checkBatch(items.value, await readTaken(items.value))
      if (fault.value) return
      await batch.press().finally(() => (isLocked.value = batch.hasBegun))
    })
    if (!isDone || fault.value) return false
    isTouched.value = isLocked.value = false
    return true
  }

  return {
    items,
    reading,
    isTouched,
    isLocked,
    fault,
    busy,
    save,
    masters: computed(() => opened.value?.masters),
    together: computed(() => opened.value?.together),
  }
}
