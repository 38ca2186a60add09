/** Whether a stored value, or one in a stored list, equals the one asked for: 7 and "7", true and "1". */
export function same(stored: unknown, asked: unknown): boolean {
  if (Array.isArray(stored)) return stored.some((element) => same(element, asked))
  if (typeof stored === 'boolean') return stored === toBoolean(asked)
  if (stored === null || stored === undefined)
    return ['', 'null', 'false', 'undefined'].includes(String(asked))
  return String(stored) === String(asked)
}

export const words = (text = '') => text.split(/\s+/).filter(Boolean)

export const toBoolean = (value: unknown) =>
  value === true || value === 'true' || value === 1 || value === '1'

/** Returns the value as a whole number, or undefined if it is not one. */
export function toId(value: unknown): number | undefined {
  const text = String(value ?? '').trim()
  return /^-?\d{1,15}$/.test(text) ? Number(text) : undefined
}

/** Returns the ids in a value: a single id, a list, a comma-separated string or records with an id. */
export function toIds(value: unknown): number[] {
  if (Array.isArray(value)) return value.flatMap(toIds)
  if (typeof value === 'string' && value.includes(',')) return value.split(',').flatMap(toIds)
  if (isRecord(value)) return toIds(value.id)
  const id = toId(value)
  return id === undefined ? [] : [id]
}

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Returns a name in the form used for comparisons: trimmed and in lower case. */
export const folded = (value: unknown) =>
  String(value ?? '')
    .trim()
    .toLowerCase()
