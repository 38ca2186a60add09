import type { SheetRefusal } from '@/kit/dialogs/SheetUpload.vue'

/** Returns why a workbook is rejected: the only fault, or the first one of each row. */
export const rowFaults = (faults: readonly string[]): SheetRefusal =>
  faults.length === 1
    ? { refusal: faults[0]! }
    : { refusal: 'Correct these rows, then upload the workbook again.', details: [...faults] }
