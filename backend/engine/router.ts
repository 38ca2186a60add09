/**
 * Matches a method and split address to its handler. The constructor groups patterns under a key
 * of method, first word and segment count, so `find` tries only the routes of one group, in rank
 * order, and returns the first match with its placeholder values, or undefined. Because the key
 * holds the first segment literally, that segment must be a fixed word.
 */
interface Route<Handler> {
  pattern: string
  segments: string[]
  handler: Handler
}

/** Finds the handler for an address. Fixed words take precedence over placeholders. */
export class Router<Handler> {
  private readonly routes = new Map<string, Route<Handler>[]>()

  constructor(calls: Record<string, Handler>) {
    for (const [pattern, handler] of Object.entries(calls)) {
      const [method = '', address = ''] = pattern.split(' ')
      const segments = address.split('/')
      const key = `${method} ${segments[0]} ${segments.length}`
      // Ranks compare only within a group, where segment counts are equal: `a/b` gives binary 00
      // and `a/:id` gives 01, so `a/b` is tried first.
      const routes = [...(this.routes.get(key) ?? []), { pattern, segments, handler }]
      this.routes.set(
        key,
        routes.sort((a, b) => rank(a) - rank(b)),
      )
    }
  }

  find(method: string, segments: string[]) {
    for (const route of this.routes.get(`${method} ${segments[0]} ${segments.length}`) ?? []) {
      const path = match(route.segments, segments)
      if (path) return { pattern: route.pattern, handler: route.handler, path }
    }
  }
}

/** Returns a lower number the earlier a route has fixed words. */
const rank = ({ segments }: { segments: string[] }) =>
  Number.parseInt(segments.map((segment) => (segment.startsWith(':') ? '1' : '0')).join(''), 2)

function match(pattern: string[], segments: string[]): Record<string, string> | undefined {
  const path: Record<string, string> = {}
  for (const [index, word] of pattern.entries()) {
    const segment = segments[index] ?? ''
    if (word.startsWith(':')) path[word.slice(1)] = segment
    else if (word !== segment) return undefined
  }
  return path
}
