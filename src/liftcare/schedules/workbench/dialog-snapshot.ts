import type { LiftEntry } from '../lift-entry'

const MEMBER = { LIFT_EDIT_SET: '$amc_data', VISIT_EDIT_SET: '$visit_schedule' }

/**
 * Leaves in the browser what a dialog changes, as it was when it opened. All windows share these keys, so nothing is read
 * back: the page restores its lifts from memory. Answers how to take it away again.
 */
export function leaveSnapshot(key: keyof typeof MEMBER, lifts: readonly LiftEntry[]): () => void {
  const entries = lifts.map(({ lift_id, lift_code, total_start_date, total_end_date, ...lift }) => ({
    [MEMBER[key]]: key === 'LIFT_EDIT_SET' ? lift.amc_dataset : lift.visit_schedule,
    lift_code,
    lift_id,
    total_start_date,
    total_end_date,
  }))
  try {
    localStorage.setItem(key, JSON.stringify(entries))
  } catch {
    // The browser has no room left; nobody misses it.
  }
  return () => localStorage.removeItem(key)
}
