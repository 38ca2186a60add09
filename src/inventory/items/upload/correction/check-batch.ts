/*
 * Decides whether a batch of corrected items may be saved, and words the reason if not. The checks
 * form an ordered list, and the first one that finds rows supplies the message. It only reads the
 * items, so it can run again with another list of existing items.
 */
import type { BatchItem } from '../batch-item'
import {
  alreadyThere,
  barCodeOf,
  combinationOf,
  repeated,
  TOLD_APART,
  type ExistingItem,
} from '../split-rows'

/**
 * The search is a function so that later checks do not run once an earlier one has found
 * something.
 */
interface Check {
  /** The message before and after the numbers of the rows. */
  says: [before: string, after: string]
  /** Returns the rows that have the fault. */
  find(): readonly ({ sno: string } | { ItemSno: string })[]
}

/**
 * Returns the first reason why the items cannot be saved yet, with the numbers of all rows concerned. Empty
 * if there is none.
 */
export function checkBatch(items: readonly BatchItem[], existing: readonly ExistingItem[]): string {
  // Without items, no check below could find a row, and the empty batch would pass.
  if (items.length === 0) return 'Validation failed . Kindly correct it!. '
  const { sameBarCode, sameCombination } = alreadyThere(items, existing)
  const units = items.flatMap(({ uom_details }) => uom_details)
  const conversions = items.flatMap(({ uom_convertion_details }) => uom_convertion_details)

  // The order decides which fault is shown when there are several. If items 1 and 3 lack a code
  // and item 2 lacks a bar code, only 1 and 3 are named.
  const checks: Check[] = [
    {
      says: ['Item Code is empty for sno. ', '. Kindly correct it!. '],
      find: () => items.filter(({ only_code }) => !only_code),
    },
    {
      says: ['BarCode is empty for sno. ', ' Kindly correct it!. '],
      find: () => items.filter(({ barcode }) => !barcode),
    },
    {
      says: ['Bar code is duplicated for Sno. ', ' Kindly correct it!. '],
      find: () => repeated(items, barCodeOf),
    },
    {
      says: ['Item Combination already exists for Sno. ', ` Kindly correct it!. ${TOLD_APART}`],
      find: () => repeated(items, combinationOf),
    },
    {
      says: [' BarCode already exists for Sno. ', 'Kindly correct it!. '],
      // The set is asked for the item object itself, so `items` must not be copied between the
      // comparison and this step.
      find: () => items.filter((item) => sameBarCode.has(item)),
    },
    {
      says: ['Item Combination already exists for Sno. ', ` . Kindly correct it!. ${TOLD_APART}`],
      find: () => items.filter((item) => sameCombination.has(item)),
    },
    {
      says: ['Type is empty for ItemSno. ', ' (Item UOM Details) . Kindly correct it!. '],
      find: () => units.filter(({ type_id }) => !type_id),
    },
    {
      says: ['Uom Is Empty for ItemSno. ', ' ( Item Uom Details ). Kindly correct it!. '],
      find: () => units.filter(({ uom_id }) => !uom_id),
    },
    {
      says: ['From Uom Is empty for ItemSno. ', ' (Item Uom Conversions) . Kindly correct it!. '],
      find: () => conversions.filter(({ from_uom_id }) => !from_uom_id),
    },
    {
      says: ['To Uom Is empty for ItemSno. ', '(Item Uom Conversions). Kindly correct it!. '],
      find: () => conversions.filter(({ to_uom_id }) => !to_uom_id),
    },
  ]
  for (const { says, find } of checks) {
    // Units and conversions give the number of their item, so an item with two incomplete units is
    // named twice, as in "2,2".
    const numbers = find().map((row) => ('sno' in row ? row.sno : row.ItemSno))
    // Joining the two halves puts the numbers between them: "sno. " and ". Kindly" with 1 and 3
    // become "sno. 1,3. Kindly".
    if (numbers.length) return says.join(numbers.join(','))
  }
  return ''
}
