import { isNotFound } from '../requests/rejections'

/** The error of a list that the server does not offer. The list shows its message, without "Try again". */
export class NotListedError extends Error {
  constructor(message = 'This list is not available here') {
    super(message)
  }
}

/**
 * Throws the error of a list that the server may not offer at all. After a 404, the list would otherwise count as
 * empty.
 */
export function notListed(error: unknown): never {
  throw isNotFound(error) ? new NotListedError() : error
}

/**
 * Returns the option `instead` of a master. If the server does not offer the list, `read` loads the active
 * records through another call. The inactive ones stay unavailable.
 */
export const activeInstead =
  <Row>(read: () => Promise<readonly Row[]>) =>
  (active: boolean) =>
  (error: unknown): Promise<readonly Row[]> =>
    active && isNotFound(error) ? read() : notListed(error)
