import { isAxiosError } from 'axios'

/** What the user is told when something was not stored: the reason that the back end names, if it names one. */
export function saveFailure(error: unknown): string {
  const reason = isAxiosError(error) ? reasonIn(error.response?.data) : ''
  if (reason) return `Not saved: ${reason}`
  if (isAxiosError(error) && !error.response)
    return 'Not saved: the server cannot be reached. Please try again.'
  return 'Not saved: the server did not answer as expected. Please try again.'
}

function reasonIn(answer: unknown): string {
  const message = answer instanceof Object ? Reflect.get(answer, 'message') : ''
  return typeof message === 'string' ? message.trim() : ''
}
