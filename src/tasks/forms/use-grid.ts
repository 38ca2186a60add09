import { markRaw, reactive, ref, type Ref } from 'vue'
import { askBeforeLeaving } from '@/kit/forms/leaving'
import { neededRead } from '@/kit/requests/needed-read'
import { isChanged, newLine, readLines, type GridLine } from './grid-rows'
import { fieldsOf, type MasterForm } from './master-form'
import { stamp, storedRows, storeLines } from './store-rows'

/** Excludes the loaded row from reactivity, because only the entries change. */
const held = (line: GridLine) => ({ ...line, row: markRaw(line.row) })

/** Loads, edits and saves the rows of a form. */
export function useGrid(form: MasterForm) {
  const fields = fieldsOf(form)
  const lines = ref([]) as Ref<GridLine[]>
  let isStored = false

  const add = (isSpare = false) => lines.value.push({ ...held(newLine(fields, stamp())), isSpare })
  const remove = (line: GridLine) => (lines.value = lines.value.filter((other) => other !== line))
  /** Removes the spare lines in which nothing has been entered. */
  const removeSpare = () => (lines.value = lines.value.filter((line) => !line.isSpare || isChanged(line)))

  const reading = neededRead(async () => {
    const rows = await storedRows(form)
    lines.value = readLines(rows).map(held)
    if (rows.length === 0) add()
  })

  async function save() {
    await storeLines(form, lines.value)
    isStored = true
  }

  askBeforeLeaving(() => !isStored && lines.value.some(isChanged))

  return reactive({ fields, lines, reading, add, remove, removeSpare, save })
}
