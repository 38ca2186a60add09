/** A record's id; the back end gives some as numbers and the same ones elsewhere as texts. */
export type Id = number | string

/** Whether a value counts as left out; 0 does not. */
export const isBlank = (value: unknown): value is null | undefined | '' =>
  value === null || value === undefined || value === ''

/** Ids are compared by value: "7" and 7 are the same record, and no record is no record. */
export const sameId = (a: Id | null | undefined, b: Id | null | undefined) =>
  String(a ?? '') === String(b ?? '')

/** Whether two records hold the same values in some fields; what is left out of both is the same too. */
export const sameValues = <One extends object, Other extends object>(
  one: One,
  other: Other,
  ...fields: readonly (keyof One & keyof Other)[]
) => fields.every((field) => String(one[field] ?? '') === String(other[field] ?? ''))

/**
 * The rows that belong to what was asked for, such as `{ survey_id: 7 }`, out of an answer that may hold more. What a row does
 * not say of itself does not tell it apart.
 */
export const matchingRows = <Row>(rows: readonly Row[], asked: { [Field in keyof Row]?: unknown }): Row[] =>
  rows.filter((row) =>
    Object.entries(asked).every(([field, value]) => {
      const own = row[field as keyof Row]
      return isBlank(own) || String(own) === String(value)
    }),
  )

/** An id in the form in which lists carry it, so that pick lists find it. */
export function toId(value: unknown): Id | null {
  if (isBlank(value)) return null
  const text = String(value).trim()
  return /^\d{1,15}$/.test(text) ? Number(text) : text
}

/** The ids of a stored choice: a list, a single id or nothing. */
export const toIds = (value: unknown): Id[] =>
  (Array.isArray(value) ? value : [value]).map(toId).filter((id) => id !== null)
