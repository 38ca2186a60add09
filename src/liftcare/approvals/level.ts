import type { TransactionType } from '@/approvals/kinds'
import type { Id } from '@/kit/values/ids'

/** One of up to five approval levels for a kind of record. */
export interface Level {
  id: Id
  transaction_type: TransactionType | null
  level: string | null
  /** The user ids of the approvers. */
  users_id: number[]
  condition_apply: 'AND' | 'OR' | null
  effective_from: string | null
  effective_to: string | null
  mr_approval_type: string | null
}

export type LevelForm = Omit<Level, 'id'>

export const TRANSACTION_TYPES: readonly TransactionType[] = [
  'Customer',
  'Lift',
  'Quotation',
  'Contract',
  'Receipt',
  'Billing',
  'ItemMaster',
  'MR',
  'MRQuotation',
  'MRContract',
]

const LEVELS = ['Level 1', 'Level 2', 'Level 3', 'Level 4', 'Level 5']

export const blankLevel = (): LevelForm => ({
  transaction_type: null,
  level: null,
  users_id: [],
  condition_apply: 'OR',
  effective_from: null,
  effective_to: null,
  mr_approval_type: null,
})

/** Returns the form values of a saved level. */
export const levelForm = (stored: Level): LevelForm => ({
  transaction_type: stored.transaction_type,
  level: stored.level,
  users_id: stored.users_id,
  condition_apply: stored.condition_apply,
  effective_from: stored.effective_from,
  effective_to: stored.effective_to,
  mr_approval_type: stored.mr_approval_type,
})

const isOfKind = (form: LevelForm) => (level: Level) =>
  level.transaction_type === form.transaction_type &&
  (form.transaction_type !== 'MR' || level.mr_approval_type === form.mr_approval_type)

/**
 * Returns the levels that can still be chosen for a kind of record. Records pass their levels in the order in
 * which these were added, so a new level must come after all others.
 */
export function freeLevels(levels: readonly Level[], form: LevelForm, own?: Id): string[] {
  const taken = levels.filter((level) => String(level.id) !== String(own)).filter(isOfKind(form))
  const highest = Math.max(...taken.map(({ level }) => LEVELS.indexOf(level ?? '')), -1)
  return LEVELS.filter((name, place) =>
    own === undefined ? place > highest : !taken.some(({ level }) => level === name),
  )
}

/** Returns a level as it is saved. With a single approver, the condition is always "OR". */
export function levelRecord(form: LevelForm) {
  const { transaction_type, users_id, level, effective_from, effective_to, mr_approval_type } = form
  return {
    active: true,
    transaction_type,
    users_id,
    level,
    condition_apply: users_id.length > 1 ? form.condition_apply : 'OR',
    effective_from,
    effective_to,
    mr_approval_type,
    mr_flag: mr_approval_type !== null,
  }
}
