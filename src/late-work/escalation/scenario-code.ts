import { isBlank } from '@/kit/values/ids'

const CODE = /^ES(\d+)$/

/** The highest number that a scenario's code bears, 0 when there is none. */
export const highestNumber = (scenarios: readonly { code: string | null }[]) =>
  Math.max(0, ...scenarios.map(({ code }) => Number(CODE.exec(code ?? '')?.[1] ?? 0)))

/** The code that follows a number: ES005 after 4. Without a number there is none. */
export function codeAfter(highest: unknown): string {
  const next = Number(highest) + 1
  return isBlank(highest) || !Number.isSafeInteger(next) ? '' : `ES${String(next).padStart(3, '0')}`
}
