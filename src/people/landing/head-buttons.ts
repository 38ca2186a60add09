import type { RightName } from '@/frame/session/session'

export interface LandingState {
  /** Number of ticked active employees. */
  ticked: number
  /** Number of active employees without a department or a designation. */
  incomplete: number
  /** Number of employees without a reporting line. */
  awaiting: number
  /** Number of active employees with a department and a designation, regardless of filters. */
  active: number
  /** Number of employees on the page when the list was last loaded without filters. */
  onPage: number
  /** Whether the organisation has a head. */
  hasTop: boolean
}

/** Returns which buttons appear above the list of employees. */
export const headButtons = (
  { ticked, incomplete, awaiting, active, onPage, hasTop }: LandingState,
  may: (right: RightName) => boolean,
) => ({
  assignReporting: awaiting > 0,
  addUsers: ticked > 1 && may('add_screen'),
  editSeveral: ticked > 1 && may('edit_screen'),
  assignPlace: incomplete > 0,
  // The first employees come from a workbook. Once one of them is the head, others can be added here.
  add: hasTop && active > 0 && may('add_screen'),
  parentNode: onPage === 1 && !hasTop,
})
