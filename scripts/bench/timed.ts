/** Returns the time of a calculation in milliseconds. Throws if it returns false. */
export function timed(work: () => boolean) {
  const start = performance.now()
  if (!work()) throw new Error('The result is wrong')
  return performance.now() - start
}
