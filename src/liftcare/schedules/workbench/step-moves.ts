/**
 * Whether a step can be opened: the previous one has been reached and, without "Next", the step itself too.
 */
export const isWithinReach = (place: number, reached: ReadonlySet<number>, isForward: boolean): boolean =>
  place === 0 || (reached.has(place - 1) && (isForward || reached.has(place)))
