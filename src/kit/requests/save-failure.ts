import { isAxiosError } from 'axios'
import { UnusableText } from './path'

/**
 * What the user is told when something was not stored: the reason that the back end names, if it names one. A screen
 * with words of its own for a failure gives them; only what the user has to change goes before them.
 */
export function saveFailure(error: unknown, ownWords = ''): string {
  if (error instanceof UnusableText) return `Not saved: ${error.message}`
  if (ownWords) return ownWords
  if (!isAxiosError(error)) return 'Not saved: something went wrong. Please try again.'
  const reason = reasonIn(error.response?.data)
  if (reason) return `Not saved: ${reason}`
  if (error.response) return 'Not saved: the server did not answer as expected. Please try again.'
  if (error.code === 'ETIMEDOUT')
    return 'The server has not answered in time. Please look whether this is saved before you try again.'
  return 'Not saved: the server cannot be reached. Please try again.'
}

function reasonIn(answer: unknown): string {
  const message = answer instanceof Object ? Reflect.get(answer, 'message') : ''
  return typeof message === 'string' ? message.trim() : ''
}
