import { ExplainedError } from './save-failure'

/**
 * Builds the address of a request or a route. Each value is encoded as one segment:
 * path`validate_region/${'A/B'}` returns "validate_region/A%2FB".
 */
export function path(texts: TemplateStringsArray, ...values: unknown[]): string {
  const address = texts.reduce(
    (built, text, i) => built + encodeURIComponent(String(values[i - 1] ?? '')) + text,
  )
  // Browsers resolve these segments, encoded or not, and would request a different address.
  const step = address
    .split('?')[0]!
    .split('/')
    .find((piece) => piece === '.' || piece === '..')
  if (step) throw new ExplainedError(`"${step}" cannot be used here. Enter something else.`)
  return address
}
