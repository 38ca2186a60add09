import { isBlank } from '@/kit/values/ids'

/** What closed work has earned: the slab's percentage where slabs applied, else the plain one. */
export interface Scored {
  slab_flag: boolean | number | null
  with_slab: number | string | null
  without_slab: number | string | null
}

/** Null for work that was closed without being scored, as inside a case. */
export function scoreOf({ slab_flag, with_slab, without_slab }: Scored): number | null {
  if (isBlank(with_slab) && isBlank(without_slab)) return null
  // Work outside all slabs has no score by them.
  return Number(Number(slab_flag) === 1 && !isBlank(with_slab) ? with_slab : without_slab) || 0
}

/** Of the work that has a score; 0 when there is none. */
export function averageScore(items: readonly Scored[]): number {
  const scores = items.map(scoreOf).filter((score) => score !== null)
  return scores.length && scores.reduce((sum, score) => sum + score, 0) / scores.length
}

/** The share of closed work in all work, in per cent. */
export function completionShare(closed: readonly number[], open: readonly number[]): number {
  const sum = (counts: readonly number[]) => counts.reduce((all, count) => all + count, 0)
  const done = sum(closed)
  return done && (100 * done) / (done + sum(open))
}
