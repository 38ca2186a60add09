/** Whether a step opens: the one before it has been reached, and whoever comes by its heading has been there already. */
export const isWithinReach = (place: number, reached: ReadonlySet<number>, isForward: boolean): boolean =>
  place === 0 || (reached.has(place - 1) && (isForward || reached.has(place)))
