import type { RightName } from '@/frame/session/session'

export interface LandingState {
  /** How many active employees are ticked. */
  ticked: number
  /** Active employees that lack a department or a designation. */
  incomplete: number
  /** Employees without a reporting head. */
  awaiting: number
  /** All active employees, whatever the filters let through. */
  active: number
  /** Employees on the page when the whole list was last read. */
  onPage: number
  /** Whether somebody is the top of the reporting tree. */
  hasTop: boolean
}

/** Which buttons stand above the employees, by what there is and what the user may do. */
export const headButtons = (
  { ticked, incomplete, awaiting, active, onPage, hasTop }: LandingState,
  may: (right: RightName) => boolean,
) => ({
  assignReporting: awaiting > 0,
  addUsers: ticked > 1 && may('add_screen'),
  editSeveral: ticked > 1 && may('edit_screen'),
  assignPlace: incomplete > 0,
  // The first employees come from a workbook; others can be added once somebody is at the top.
  add: hasTop && active > 0 && may('add_screen'),
  parentNode: onPage === 1 && !hasTop,
})
