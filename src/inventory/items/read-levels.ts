import { readApprovalLevels } from '@/approvals/levels'
import type { ItemLevel } from './approval'

/**
 * Loads the approval levels for new items, sorted by name. If this fails, no item may be created, because it
 * would count as approved.
 */
export async function readItemLevels(): Promise<ItemLevel[]> {
  const levels = await readApprovalLevels<ItemLevel>('ItemMaster')
  const nameOf = ({ name }: ItemLevel) => name ?? ''
  return levels.sort((a, b) => Number(nameOf(a) > nameOf(b)) - Number(nameOf(a) < nameOf(b)))
}
