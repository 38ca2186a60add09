const now = new Date()
const begins = now.getFullYear() - (now.getMonth() < 3 ? 1 : 0)

/** The current financial year, such as "2026-27". `yearStart` is its first day. */
export const year = `${begins}-${String(begins + 1).slice(-2)}`
export const yearStart = `${begins}-04-01`
export const MONTHS = 'apr may jun jul aug sep oct nov dec jan feb mar'.split(' ')
