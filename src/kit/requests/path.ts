import { ExplainedError } from './save-failure'

/**
 * Builds a request address or a route path; every value is encoded as one piece:
 * path`validate_region/${'A/B'}` gives "validate_region/A%2FB".
 */
export function path(texts: TemplateStringsArray, ...values: unknown[]): string {
  const address = texts.reduce(
    (built, text, i) => built + encodeURIComponent(String(values[i - 1] ?? '')) + text,
  )
  // Browsers take these pieces for steps in the address, encoded or not, and ask for something else.
  const step = address
    .split('?')[0]!
    .split('/')
    .find((piece) => piece === '.' || piece === '..')
  if (step) throw new ExplainedError(`"${step}" cannot be used here. Enter something else.`)
  return address
}
