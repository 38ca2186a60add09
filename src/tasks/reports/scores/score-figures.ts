/** What closed work has earned: the slab's percentage where slabs applied, else the plain one. */
export interface Scored {
  slab_flag: boolean | number | null
  with_slab: number | string | null
  without_slab: number | string | null
}

export const scoreOf = ({ slab_flag, with_slab, without_slab }: Scored) =>
  Number(Number(slab_flag) === 1 ? with_slab : without_slab) || 0

/** 0 when nothing has been closed. */
export const averageScore = (items: readonly Scored[]) =>
  items.length && items.reduce((sum, item) => sum + scoreOf(item), 0) / items.length

/** The share of closed work in all work, in per cent. */
export function completionShare(closed: readonly number[], open: readonly number[]): number {
  const sum = (counts: readonly number[]) => counts.reduce((all, count) => all + count, 0)
  const done = sum(closed)
  return done && (100 * done) / (done + sum(open))
}
