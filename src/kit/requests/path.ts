/**
 * Builds a request address or a route path; every value is encoded as one piece:
 * path`validate_region/${'A/B'}` gives "validate_region/A%2FB".
 */
export function path(texts: TemplateStringsArray, ...values: unknown[]): string {
  return texts.reduce((built, text, i) => built + encodeURIComponent(String(values[i - 1] ?? '')) + text)
}
