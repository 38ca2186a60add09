import { isBlank, sameId } from '@/kit/values/ids'
import type { FormRow } from '../../questions/question'

/**
 * Adds the ids of rows that an earlier attempt saved although its response was lost. Rows are matched by
 * their text, or else in their order. Saved rows that are missing are added.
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
