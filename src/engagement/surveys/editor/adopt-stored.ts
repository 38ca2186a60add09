import { isBlank, sameId } from '@/kit/values/ids'
import type { FormRow } from '../../questions/question'

/**
 * Gives the rows of a form the ids under which an earlier try has stored them, although its answer was lost. One whose
 * text has been changed since is the first that is left.
 */
export function adoptStored(rows: FormRow[], stored: readonly FormRow[]): void {
  for (const { value, value_id } of stored) {
    if (rows.some((row) => sameId(row.value_id, value_id))) continue
    const fresh = rows.filter((row) => isBlank(row.value_id))
    const row = fresh.find((row) => row.value === value) ?? fresh[0]
    if (row) row.value_id = value_id
    else rows.push({ value, value_id })
  }
}
