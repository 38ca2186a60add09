/** The number of pairs of ids that fit into one address. */
const PAIRS = 150

/** Whether a request about all these ids fits into one address. */
export const fitsOneAddress = (ids: readonly unknown[]) => ids.length <= 2 * PAIRS

/** Whether so many ids are selected that an address may have no room for them and for other parameters. */
export const isLong = (ids: readonly unknown[]) => ids.length > 200

/**
 * Whether a long list is selected as a whole. A request then asks for everything, because its address may have no
 * room for all ids.
 */
export const isLongWhole = (ids: readonly unknown[], all: readonly unknown[]) =>
  isLong(ids) && ids.length === all.length

/** Splits ids, or pairs of them, into batches that each fit into one address. */
export const inBatches = <Pair>(pairs: readonly Pair[]): Pair[][] =>
  Array.from({ length: Math.ceil(pairs.length / PAIRS) }, (_, index) =>
    pairs.slice(index * PAIRS, (index + 1) * PAIRS),
  )
