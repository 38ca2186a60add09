/** Whether two values mean the same, whatever they are written as: 7 and "7", true and "1". */
export function same(stored: unknown, asked: unknown): boolean {
  if (Array.isArray(stored)) return stored.some((element) => same(element, asked))
  if (typeof stored === 'boolean') return stored === toBoolean(asked)
  if (stored === null || stored === undefined)
    return ['', 'null', 'false', 'undefined'].includes(String(asked))
  return String(stored) === String(asked)
}

/** The words of a text. */
export const words = (text = '') => text.split(/\s+/).filter(Boolean)

export const toBoolean = (value: unknown) =>
  value === true || value === 'true' || value === 1 || value === '1'

/** The whole number that a value stands for. */
export function toId(value: unknown): number | undefined {
  const text = String(value ?? '').trim()
  return /^-?\d{1,15}$/.test(text) ? Number(text) : undefined
}

/** The ids in a field, whether it holds one, a list, a text with commas or records with an id. */
export function toIds(value: unknown): number[] {
  if (Array.isArray(value)) return value.flatMap(toIds)
  if (typeof value === 'string' && value.includes(',')) return value.split(',').flatMap(toIds)
  if (isRecord(value)) return toIds(value.id)
  const id = toId(value)
  return id === undefined ? [] : [id]
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** How names are compared: without blanks around them and without regard to case. */
export const folded = (value: unknown) =>
  String(value ?? '')
    .trim()
    .toLowerCase()
