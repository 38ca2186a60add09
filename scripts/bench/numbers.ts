/** Returns the numbers from 0 up to `count`, without `count` itself. */
export const numbers = (count: number) => Array.from({ length: count }, (_, number) => number)
