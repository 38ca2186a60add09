/** Steps to run after the current test. */
const steps: (() => void)[] = []

export const afterThisTest = (step: () => void) => void steps.push(step)

export function clearAway() {
  for (const step of steps.splice(0)) step()
}
