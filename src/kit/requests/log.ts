import { isAxiosError } from 'axios'

/**
 * Writes a failure to the browser's log, for whoever looks into it. Of a request it keeps only where it went and
 * what came back: bodies and headers hold passwords and tokens.
 */
export function logFailure(what: string, error: unknown): void {
  console.error(`${what}:`, isAxiosError(error) ? requestFailure(error) : error)
}

/** Tells the log which read failed; the screen goes on with what it has. */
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
