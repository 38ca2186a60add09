import { useRecordList } from '@/frame/requests/record-list'
import { screen_auth } from '@/frame/session/rights'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import type { ChecklistType } from '../checklists/checklist'

/** The checklist to which the tasks on a page belong. */
export interface OwnerChecklist {
  name: string | null
  templatename: ChecklistType | null
  /** The people assigned to a role-based checklist. */
  users_id: Id[] | null
}

/** Loads the checklist, which the server returns as a list with one row. */
export const useOwnerChecklist = (id: Id) => useRecordList<OwnerChecklist>(path`chcklistmasters/${id}/view`)

/**
 * Whether the user can plan the tasks. The right to add checklists is enough. Tasks of a case have no plans.
 * If the checklist failed to load, the form loads it again.
 */
export const takesPlans = (owner: ListedRows<OwnerChecklist>) =>
  (['add_screen', 'edit_screen'] as const).some((right) => screen_auth('SCN_CHCK_MY_CHECKLIST', right)) &&
  !owner.reading &&
  owner.rows[0]?.templatename !== 'case'
