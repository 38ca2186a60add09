import { readApprovalLevels } from '@/approvals/levels'
import type { ItemLevel } from './approval'

/**
 * The levels that a new item has to pass, in the order of their names. Without them no item is created: it would go out
 * as approved.
 */
export async function readItemLevels(): Promise<ItemLevel[]> {
  const levels = await readApprovalLevels<ItemLevel>('ItemMaster')
  const nameOf = ({ name }: ItemLevel) => name ?? ''
  return levels.sort((a, b) => Number(nameOf(a) > nameOf(b)) - Number(nameOf(a) < nameOf(b)))
}
