/**
 * Whether two lists contain the same values in the same order. Records are compared field by field. Anything
 * else, even a record without fields, only equals itself.
 */
export const arraysDeepEqual = (one: unknown[], other: unknown[]): boolean =>
  one.length === other.length && one.every((value, index) => isEqual(value, other[index]))

function isEqual(one: unknown, other: unknown): boolean {
  if (!hasFields(one) || !hasFields(other)) return one === other
  const fields = Object.keys(one)
  return (
    fields.length === Object.keys(other).length &&
    fields.every((field) => Object.hasOwn(other, field) && isEqual(one[field], other[field]))
  )
}

const hasFields = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && Object.keys(value).length > 0
