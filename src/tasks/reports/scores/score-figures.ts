import { isBlank } from '@/kit/values/ids'

/** The score of closed work: the percentage of the slab if slabs applied, otherwise the plain one. */
export interface Scored {
  slab_flag: boolean | number | null
  with_slab: number | string | null
  without_slab: number | string | null
}

/** Returns the score, or null if the work was closed without one, as happens on the page of a case. */
export function scoreOf({ slab_flag, with_slab, without_slab }: Scored): number | null {
  if (isBlank(with_slab) && isBlank(without_slab)) return null
  // If no slab covers the delay, the plain score counts.
  return Number(Number(slab_flag) === 1 && !isBlank(with_slab) ? with_slab : without_slab) || 0
}

/** Returns the average score of the work that has one, or 0 if there is none. */
export function averageScore(items: readonly Scored[]): number {
  const scores = items.map(scoreOf).filter((score) => score !== null)
  return scores.length && scores.reduce((sum, score) => sum + score, 0) / scores.length
}

/** Returns the percentage of all work that is closed. */
export function completionShare(closed: readonly number[], open: readonly number[]): number {
  const sum = (counts: readonly number[]) => counts.reduce((all, count) => all + count, 0)
  const done = sum(closed)
  return done && (100 * done) / (done + sum(open))
}
