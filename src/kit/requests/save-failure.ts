import { AxiosError, isAxiosError } from 'axios'

/** An error whose message tells the user what is wrong and what to do. */
export class ExplainedError extends Error {}

/** An error that trying again does not solve. */
export class FinalError extends ExplainedError {}

/** An error after only a part has been saved. Its message says what was saved and what was not. */
export class PartlySavedError extends ExplainedError {}

/**
 * Returns the message for a save that has failed, with the server's reason if there is one. The screen's own
 * words replace it, but never the message of an `ExplainedError`.
 */
export function saveFailure(error: unknown, ownWords = ''): string {
  if (ownWords && !(error instanceof ExplainedError)) return ownWords
  if (error instanceof PartlySavedError) return error.message
  return `${isTimeout(error) ? 'This may not have been saved' : 'Not saved'}. ${reasonOf(error)}`
}

/** Returns why a request failed and what to do. May follow a sentence: "Goa could not be inactivated." */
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

/** Whether a request has timed out. Its data may have been saved. */
export const isTimeout = (error: unknown) => isAxiosError(error) && error.code === AxiosError.ETIMEDOUT

function messageIn(answer: unknown): string {
  const message = answer instanceof Object ? Reflect.get(answer, 'message') : ''
  return typeof message === 'string' ? message.trim() : ''
}
