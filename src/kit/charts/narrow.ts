/** Charts that are no wider than this leave something out. */
export const NARROW = { maxWidth: 500 }
