/** A question about so many pairs still fits into an address. */
const PAIRS = 150

/** Whether a question about all these people can be asked at once. */
export const fitsOneAddress = (ids: readonly unknown[]) => ids.length <= 2 * PAIRS

/** Splits what is asked about, where it may be too long for one address. */
export const inBatches = <Pair>(pairs: readonly Pair[]): Pair[][] =>
  Array.from({ length: Math.ceil(pairs.length / PAIRS) }, (_, index) =>
    pairs.slice(index * PAIRS, (index + 1) * PAIRS),
  )
