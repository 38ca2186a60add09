/** Matches narrow charts, which leave out some details. */
export const NARROW = { maxWidth: 500 }
