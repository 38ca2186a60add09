/** The numbers below one. */
export const numbers = (count: number) => Array.from({ length: count }, (_, number) => number)
