/** What has to be cleared away after the test that runs now. */
const steps: (() => void)[] = []

export const afterThisTest = (step: () => void) => void steps.push(step)

export function clearAway() {
  for (const step of steps.splice(0)) step()
}
