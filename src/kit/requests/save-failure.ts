import { AxiosError, isAxiosError } from 'axios'

/** A failure whose message tells the user what is wrong and what to do. */
export class ExplainedError extends Error {}

/** A failure against which another try does not help. */
export class FinalError extends ExplainedError {}

/** A failure half-way, whose message says what is stored and what is not. */
export class PartlySavedError extends ExplainedError {}

/**
 * What the user is told when something was not stored: the reason that the back end names, if it names one. A screen
 * with words of its own for a failure gives them; only a message that tells the user what to do goes before them.
 */
export function saveFailure(error: unknown, ownWords = ''): string {
  if (ownWords && !(error instanceof ExplainedError)) return ownWords
  if (error instanceof PartlySavedError) return error.message
  return `${isTimeout(error) ? 'This may not have been saved' : 'Not saved'}. ${reasonOf(error)}`
}

/** Why a request has failed and what to do, to go on with after "Goa could not be inactivated. ". */
export function reasonOf(error: unknown): string {
  if (error instanceof ExplainedError) return error.message
  if (!isAxiosError(error)) return 'Something went wrong. Try again.'
  const reason = messageIn(error.response?.data)
  if (reason) return reason
  if (error.response?.status === 413) return 'This is too much at once. Send fewer or smaller files.'
  if (error.response) return 'The server did not answer as expected. Try again.'
  if (isTimeout(error)) return 'The server did not answer in time. Check before you try again.'
  return 'The server cannot be reached. Try again.'
}

/** Whether a request has hung. What it was to write may be stored all the same. */
export const isTimeout = (error: unknown) => isAxiosError(error) && error.code === AxiosError.ETIMEDOUT

function messageIn(answer: unknown): string {
  const message = answer instanceof Object ? Reflect.get(answer, 'message') : ''
  return typeof message === 'string' ? message.trim() : ''
}
