import type { LiftEntry } from '../lift-entry'

const MEMBER = { LIFT_EDIT_SET: '$amc_data', VISIT_EDIT_SET: '$visit_schedule' }

/**
 * Writes the lifts to `localStorage` as they were when a dialog opened. They are never read back, because all
 * windows share the keys; the page restores its lifts from memory. Returns a function that removes the entry.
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
    // The storage is full. Nothing depends on the snapshot.
  }
  return () => localStorage.removeItem(key)
}
