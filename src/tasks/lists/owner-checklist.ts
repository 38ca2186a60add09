import { useRecordList } from '@/frame/requests/record-list'
import { screen_auth } from '@/frame/session/rights'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { ChecklistType } from '../checklists/checklist'

/** The checklist to which the tasks of a page belong. */
export interface OwnerChecklist {
  name: string | null
  templatename: ChecklistType | null
  /** Who fills the role of a role-based checklist. */
  users_id: Id[] | null
}

/** The back end gives it as a list of one. */
export const useOwnerChecklist = (id: Id) => useRecordList<OwnerChecklist>(path`chcklistmasters/${id}/view`)

/**
 * Whether the tasks get plans: those of a case count from its own day. A checklist that could not be read is asked for
 * again by the form of the plan. Whoever may only add checklists plans what he has added.
 */
export const takesPlans = (owner: ListedRows<OwnerChecklist>) =>
  (['add_screen', 'edit_screen'] as const).some((right) => screen_auth('SCN_CHCK_MY_CHECKLIST', right)) &&
  !owner.reading &&
  owner.rows[0]?.templatename !== 'case'
