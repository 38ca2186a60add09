import { isBlank } from '@/kit/values/ids'

const CODE = /^ES(\d+)$/

/** Returns the highest number in the codes of these scenarios, or 0 if there is none. */
export const highestNumber = (scenarios: readonly { code: string | null }[]) =>
  Math.max(0, ...scenarios.map(({ code }) => Number(CODE.exec(code ?? '')?.[1] ?? 0)))

/** Other screens and emails rely on some of the codes up to ES009, so these may have gaps. */
export const LAST_FIXED = 9

/** The scenarios that have an effect, each with a name that says which. */
const EFFECTIVE = [
  { code: 'ES001', name: 'Task not completed in time' },
  { code: 'ES002', name: 'User added, activated or inactivated' },
  { code: 'ES004', name: 'Task assigned' },
  { code: 'ES009', name: 'Ticket not closed in time' },
]

/** Returns the scenarios that have an effect but do not exist yet. */
export const missingScenarios = (scenarios: readonly { code: string | null }[]) =>
  EFFECTIVE.filter(({ code }) => !scenarios.some((scenario) => scenario.code === code))

/** Returns the name for a new scenario, or an empty string if its code has no effect. */
export const nameOf = (code: string) => EFFECTIVE.find((scenario) => scenario.code === code)?.name ?? ''

/** Returns the code after a number: "ES005" for 4. Returns an empty string if there is no number. */
export function codeAfter(before: unknown): string {
  const next = Number(before) + 1
  return isBlank(before) || !Number.isSafeInteger(next) ? '' : `ES${String(next).padStart(3, '0')}`
}
