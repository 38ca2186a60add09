/** Whether a step can be opened. "Next" opens a new step, headings only open those already reached. */
export const isWithinReach = (place: number, reached: ReadonlySet<number>, isForward: boolean): boolean =>
  place === 0 || (reached.has(place - 1) && (isForward || reached.has(place)))
