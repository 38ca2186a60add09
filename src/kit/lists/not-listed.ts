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
