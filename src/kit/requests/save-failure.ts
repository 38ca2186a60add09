import { AxiosError, isAxiosError } from 'axios'
import { inSentences, isStatusText, serverReason } from './server-reason'

declare module 'axios' {
  interface AxiosRequestConfig {
    /** Set for a POST that saves nothing, such as a search or a sign-in. */
    savesNothing?: boolean
  }
}

/** An error whose message tells the user what is wrong and what to do. */
export class ExplainedError extends Error {}

/** An error that trying again does not solve. */
export class FinalError extends ExplainedError {}

/**
 * An error for a response that reports success, but whose `status` 0 says that the server rejected the
 * request. Nothing was saved, as after a 4xx.
 */
export class RejectedError extends ExplainedError {
  constructor(message: unknown) {
    super((typeof message === 'string' && message.trim()) || 'The server gave no reason.')
  }
}

/** An error after a request that may have saved the data. Its message says so, and is shown on its own. */
export class UnclearError extends ExplainedError {
  constructor(
    readonly reason: string,
    what = 'This may not have been saved.',
  ) {
    super(`${what} ${reason}`)
  }
}

/** An error after only a part has been saved. Its message says what was saved and what was not. */
export class PartlySavedError extends ExplainedError {}

/**
 * Returns the message for a save that has failed, with the reason. The screen's own words, such as "Server
 * Error", replace "Not saved", but never the message of an `ExplainedError` thrown by the client itself.
 */
export function saveFailure(error: unknown, ownWords = ''): string {
  if (ownWords && (error instanceof RejectedError || !(error instanceof ExplainedError)))
    return `${ownWords.replace(/\.$/, '')}. ${reasonOf(error)}`
  return error instanceof PartlySavedError ? error.message : unsaved(error)
}

/** Says that something was not saved, or may not have been, and why. `names` lists the records. */
export function unsaved(error: unknown, names = ''): string {
  const what = names && `: ${names}`
  if (isLostWrite(error))
    return inSentences([`This may not have been saved${what}`, whatFailed(error), whatToDo(error)])
  const outcome = error instanceof UnclearError ? 'This may not have been saved' : 'Not saved'
  return `${outcome}${what}. ${reasonOf(error)}`
}

/** Returns what has failed, followed by the reason. An `UnclearError` replaces both. */
export const withReason = (what: string, error: unknown) =>
  error instanceof UnclearError ? error.message : `${what} ${reasonOf(error)}`

/**
 * Returns why a request failed and what to do, to follow a sentence such as "Goa could not be inactivated."
 * If a write may have succeeded, the text says so.
 */
export function reasonOf(error: unknown): string {
  if (error instanceof UnclearError) return error.reason
  if (error instanceof ExplainedError) return error.message
  if (!isAxiosError(error)) return 'Something went wrong. Try again.'
  const reason = serverReason(error.response)
  if (isUnsupported(error, reason))
    return error.config?.method === 'post'
      ? 'This cannot be done here.'
      : 'This cannot be done here, or the record no longer exists.'
  if (isLostWrite(error))
    return inSentences([whatFailed(error), 'This may have gone through anyway.', whatToDo(error)])
  if (reason) return reason
  if (error.response?.status === 413) return 'This is too much at once. Send fewer or smaller files.'
  return `${whatFailed(error)} ${whatToDo(error)}`
}

/**
 * Whether the server may not support a write at all: it answers 404 without saying more than that. Trying
 * again does not help.
 */
function isUnsupported({ response, config }: AxiosError, reason: string): boolean {
  const method = config?.method?.toUpperCase() ?? 'GET'
  if (response?.status !== 404 || method === 'GET' || config?.savesNothing) return false
  return !reason || isStatusText(reason) || reason.split(/\W+/).includes(method)
}

/** Whether a request has timed out. Its data may have been saved. */
export const isTimeout = (error: unknown) => isAxiosError(error) && error.code === AxiosError.ETIMEDOUT

/** Whether a gateway has responded because the server behind it did not. */
const isFromGateway = (error: unknown) =>
  isAxiosError(error) && [502, 504].includes(error.response?.status ?? 0)

/** Whether a write got no response from the server, so that its data may have been saved. */
export const isLostWrite = (error: unknown) =>
  isAxiosError(error) &&
  (!error.response || isFromGateway(error)) &&
  error.config?.method !== 'get' &&
  !error.config?.savesNothing

function whatFailed(error: unknown) {
  if (isAxiosError(error) && error.response)
    return serverReason(error.response) || 'The server did not answer as expected.'
  return isTimeout(error) ? 'The server did not answer in time.' : 'The server cannot be reached.'
}

const repeatable = new WeakSet<object>()

/**
 * Marks a failure whose next attempt looks first whether the data was saved, so that the user need not do so.
 */
export function asRepeatable(error: unknown): unknown {
  if (error instanceof Object) repeatable.add(error)
  return error
}

const whatToDo = (error: unknown) =>
  (isTimeout(error) || isFromGateway(error)) && isLostWrite(error) && !repeatable.has(error as object)
    ? 'Check before you try again.'
    : 'Try again.'
