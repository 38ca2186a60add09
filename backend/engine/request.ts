import { readMultipart, type SentFile } from './multipart'
import { Refusal } from './refusal'

export interface BackendRequest {
  method: string
  /** The path with its query. */
  url: string
  /** Header names are in lower case. */
  headers: Record<string, string | undefined>
  body?: string | Uint8Array
}

export interface BackendResponse {
  status: number
  headers: Record<string, string>
  body: string | Uint8Array
}

/** The query of a request. A list can be sent as name[]=, name[0]=, a repeated name= or a JSON list. */
export class Query {
  private readonly values = new Map<string, string[]>()
  /** Names that have been read so far. */
  private read = new Set<string>()

  constructor(text: string) {
    for (const [written, value] of new URLSearchParams(text)) {
      this.add(written.replace(/\[\d*\]$/, ''), elements(value))
    }
  }

  /** Returns this query together with the values of a record, such as a body. */
  with(record: Record<string, unknown>): Query {
    const query = new Query('')
    query.read = this.read
    for (const [name, values] of this.values) query.add(name, values)
    for (const [name, value] of Object.entries(record)) {
      if (typeof value !== 'object' || value === null) query.add(name, [String(value ?? '')])
      else if (Array.isArray(value)) query.add(name, value.map(String))
    }
    return query
  }

  one(name: string): string | undefined {
    return this.list(name)[0]
  }

  list(name: string): string[] {
    this.read.add(name)
    return this.values.get(name) ?? []
  }

  /** Returns a query with only these values. */
  only(values: Record<string, unknown>): Query {
    return new Query('').with(values)
  }

  /** Keeps these parameters out of the log. They may be sent although nothing uses them. */
  passOver(...names: string[]) {
    for (const name of names) this.read.add(name)
  }

  get names(): string[] {
    return [...this.values.keys()]
  }

  /** Names that were sent but never read. */
  get unread(): string[] {
    return this.names.filter((name) => !this.read.has(name))
  }

  private add(name: string, values: string[]) {
    const known = this.values.get(name)
    if (known) known.push(...values)
    else this.values.set(name, [...values])
  }
}

function elements(value: string): string[] {
  if (!/^\[.*\]$/s.test(value)) return [value]
  try {
    return (JSON.parse(value) as unknown[]).map(String)
  } catch {
    return [value]
  }
}

/** The service that an address belongs to. The default is the tenant API, `tapi`. */
export type Service = 'tapi' | 'api' | 'analytics' | 'public' | 'files'

export interface ParsedRequest {
  method: string
  service: Service
  segments: string[]
  query: Query
  body: unknown
  files: SentFile[]
}

/** The bodies of all requests, to tell them from the records in them. */
const bodies = new WeakSet<object>()

/** Whether this is the whole body of a request, and not one of the records in it. */
export const isBody = (value: object) => bodies.has(value)

export function readRequest({ method, url, headers, body }: BackendRequest): ParsedRequest {
  const [path = '', ...query] = url.replace(/^https?:\/\/[^/]*/, '').split('?')
  const { service, segments } = findService(path.split('/').filter(Boolean).map(decoded))
  const content = headers['content-type'] ?? ''
  const parts =
    body && content.startsWith('multipart/form-data') ? readMultipart(Buffer.from(body), content) : undefined
  const sent = parts ? parts.fields : readBody(body, content)
  if (sent instanceof Object) bodies.add(sent)
  return {
    // PUT and PATCH both change only the fields sent.
    method: method.toUpperCase().replace('PATCH', 'PUT'),
    service,
    segments,
    query: new Query(query.join('?')),
    body: sent,
    files: parts?.files ?? [],
  }
}

export function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment)
  } catch {
    return segment
  }
}

const PUBLIC = ['country_list', 'global/api/country/list', 'maps/api/geocode/json']

function findService(path: string[]): { service: Service; segments: string[] } {
  const [first, second] = path
  if (first === 'uploads') return { service: 'files', segments: path.slice(1) }
  if (first === 'compliance' && second === 'uploads') {
    return { service: 'files', segments: path.slice(2).map((name) => name.replace(/^original_/, '')) }
  }
  if (PUBLIC.includes(path.join('/'))) return { service: 'public', segments: path }
  if (first === 'analytics' && second === 'api') return { service: 'analytics', segments: path.slice(2) }
  if (first === 'api' || first === 'tapi') return { service: first, segments: path.slice(1) }
  return { service: 'tapi', segments: path }
}

/** Keys that could tamper with JavaScript's own objects. */
const DANGEROUS = new Set(['__proto__', 'constructor', 'prototype'])

function readBody(body: BackendRequest['body'], content: string): unknown {
  const text = typeof body === 'string' ? body : body ? new TextDecoder().decode(body) : ''
  if (!text.trim()) return {}
  if (content.startsWith('application/x-www-form-urlencoded')) {
    return Object.fromEntries([...new URLSearchParams(text)].filter(([name]) => !DANGEROUS.has(name)))
  }
  try {
    return JSON.parse(text, (name, value: unknown) => (DANGEROUS.has(name) ? undefined : value))
  } catch {
    throw new Refusal(422, 'The request could not be read.')
  }
}
