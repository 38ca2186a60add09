/**
 * Whether two lists hold the same values in the same places. Records are compared field by field; everything
 * else, records without fields included, only equals itself.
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
