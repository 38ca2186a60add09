/**
 * Returns the records of a response. Throws if it contains no list, so that a failure never looks like an
 * empty list. `member` is the key of the list. If it is empty, the response itself is the list.
 */
export function listOf<Row>({ data }: { data: unknown }, member = 'data'): Row[] {
  const list: unknown = member && data instanceof Object ? Reflect.get(data, member) : data
  if (!Array.isArray(list)) throw new Error(`The response contains no list "${member}"`)
  return list
}

/** Like `listOf`, but null, 0, "" and the text "[]" count as an empty list. */
export function listOrNone<Row>(answer: { data: { data: unknown } }): Row[] {
  const { data } = answer.data
  return !data || data === '0' || data === '[]' ? [] : listOf<Row>(answer)
}
