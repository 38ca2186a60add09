import { isBlank } from '@/kit/values/ids'

const CODE = /^ES(\d+)$/

/** Returns the highest number in the codes of these scenarios, or 0 if there is none. */
export const highestNumber = (scenarios: readonly { code: string | null }[]) =>
  Math.max(0, ...scenarios.map(({ code }) => Number(CODE.exec(code ?? '')?.[1] ?? 0)))

/** Returns the code after a number: "ES005" for 4. Returns an empty string if there is no number. */
export function codeAfter(highest: unknown): string {
  const next = Number(highest) + 1
  return isBlank(highest) || !Number.isSafeInteger(next) ? '' : `ES${String(next).padStart(3, '0')}`
}
