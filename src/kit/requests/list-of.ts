/**
 * The records of an answer. Without its list nothing has been read, and that never looks like "none". Some calls name
 * the list otherwise; without a name the answer is the list itself.
 */
export function listOf<Row>({ data }: { data: unknown }, member = 'data'): Row[] {
  const list: unknown = member && data instanceof Object ? Reflect.get(data, member) : data
  if (!Array.isArray(list)) throw new Error(`The answer holds no list "${member}"`)
  return list
}

/** The records of an answer that may tell "none" by null, 0 or "" as well. */
export const listOrNone = <Row>(answer: { data: { data: unknown } }): Row[] =>
  answer.data.data ? listOf<Row>(answer) : []
