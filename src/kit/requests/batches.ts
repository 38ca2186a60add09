/** The number of pairs of ids that fit into one address. */
const PAIRS = 150

/** Whether a request about all these ids fits into one address. */
export const fitsOneAddress = (ids: readonly unknown[]) => ids.length <= 2 * PAIRS

/** Splits ids, or pairs of them, into batches that each fit into one address. */
export const inBatches = <Pair>(pairs: readonly Pair[]): Pair[][] =>
  Array.from({ length: Math.ceil(pairs.length / PAIRS) }, (_, index) =>
    pairs.slice(index * PAIRS, (index + 1) * PAIRS),
  )
