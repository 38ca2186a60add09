/** The id of a record. The server sends the same id as a number in some responses, and as text in others. */
export type Id = number | string

/** Whether a value is missing or an empty string; 0 is not blank. */
export const isBlank = (value: unknown): value is null | undefined | '' =>
  value === null || value === undefined || value === ''

/** Whether a field has not been filled in. Spaces alone do not count, but 0 does. */
export const isUnfilled = (value: unknown) => isBlank(typeof value === 'string' ? value.trim() : value)

/** Compares ids by value: "7" equals 7. Two missing ids are equal as well. */
export const sameId = (a: Id | null | undefined, b: Id | null | undefined) =>
  String(a ?? '') === String(b ?? '')

/** Whether two records have the same values in these fields. Missing values are equal. */
export const sameValues = <One extends object, Other extends object>(
  one: One,
  other: Other,
  ...fields: readonly (keyof One & keyof Other)[]
) => fields.every((field) => String(one[field] ?? '') === String(other[field] ?? ''))

/**
 * Returns the rows that match a request, such as `{ survey_id: 7 }`, because the response may contain others
 * as well. Rows without the field are kept.
 */
export const matchingRows = <Row>(rows: readonly Row[], asked: { [Field in keyof Row]?: unknown }): Row[] =>
  rows.filter((row) =>
    Object.entries(asked).every(([field, value]) => {
      const own = row[field as keyof Row]
      return isBlank(own) || String(own) === String(value)
    }),
  )

/** Converts an id to the type that lists use, so that pick lists find it. */
export function toId(value: unknown): Id | null {
  if (isBlank(value)) return null
  const text = String(value).trim()
  return /^\d{1,15}$/.test(text) ? Number(text) : text
}

/** Returns the ids in a stored value, which may be a list, a single id or empty. */
export const toIds = (value: unknown): Id[] =>
  (Array.isArray(value) ? value : [value]).map(toId).filter((id) => id !== null)
