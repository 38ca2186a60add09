import { isAxiosError } from 'axios'

/**
 * Logs a failure in the browser's console. Of a request it only logs the address and the server's message,
 * because bodies and headers contain passwords and tokens.
 */
export function logFailure(what: string, error: unknown): void {
  console.error(`${what}:`, isAxiosError(error) ? requestFailure(error) : error)
}

/** Logs which request has failed. The screen continues with what it has. */
export const error_handle = (label: string) => console.error(`Error: ${label}`)

function requestFailure(error: {
  message: string
  config?: { method?: string; url?: string }
  response?: { data?: unknown }
}) {
  const { method = 'get', url = '' } = error.config ?? {}
  const answer = error.response?.data as { message?: unknown } | undefined
  return [error.message, `${method.toUpperCase()} ${url.split('?')[0]}`, answer?.message]
    .filter(Boolean)
    .join(' · ')
}
