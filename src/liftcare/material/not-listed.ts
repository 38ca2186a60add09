import { isNotFound } from '@/kit/requests/rejections'

/**
 * Throws the error of a list that the server may not offer at all. After a 404, the list would otherwise count as
 * empty.
 */
export function notListed(error: unknown): never {
  throw isNotFound(error) ? new Error('The server may not offer this list') : error
}
