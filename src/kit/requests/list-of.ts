import { ifFound } from './rejections'

/**
 * Returns the records of a response. Null counts as an empty list; anything else that is not a list throws, so
 * that a failure never looks like an empty list. `member` is the key of the list. If it is empty, the response
 * itself is the list.
 */
export function listOf<Row>({ data }: { data: unknown }, member = 'data'): Row[] {
  const list: unknown = member ? Reflect.get(Object(data), member) : data
  if (list === null) return []
  if (!Array.isArray(list)) throw new Error(`The response contains no list "${member}"`)
  return list
}

/** Like `listOf`, but 0, "" and the text "[]" count as an empty list, too. */
export function listOrNone<Row>(answer: { data: { data: unknown } }): Row[] {
  const { data } = answer.data
  return data === 0 || data === '0' || data === '' || data === '[]' ? [] : listOf<Row>(answer)
}

/**
 * Returns the rows that are loading, or none if the server answers 404. Only use it if it is normal that there
 * are none, and a wrong "none" does no harm.
 */
export const noneIfMissing = async <Row>(rows: Promise<Row[]>): Promise<Row[]> => (await ifFound(rows)) ?? []

/** Returns the records of a response, or none after a 404. See `noneIfMissing`. */
export const rowsOrNone = <Row>(request: Promise<{ data: { data: unknown } }>): Promise<Row[]> =>
  noneIfMissing(request.then(listOrNone<Row>))
