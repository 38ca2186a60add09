import { createBackend, type Backend } from './backend'
import { sampleUsers } from './seed'

export interface Answer {
  status: number
  body: Record<string, unknown> & { data: never }
}

/** Sends requests to a back end as a browser would, without a network between. */
export function caller(backend: Backend, token?: string) {
  return async (method: string, url: string, body?: unknown): Promise<Answer> => {
    const response = await backend.handle({
      method,
      url,
      headers: {
        'content-type': 'application/json',
        ...(token ? { authorization: `Bearer ${token}` } : {}),
      },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    return { status: response.status, body: JSON.parse(String(response.body)) as Answer['body'] }
  }
}

/** The calls of a sample user who has just signed in. */
export async function signIn(role: string, tenant = 'acme', backend = createBackend()) {
  const user = sampleUsers.find((sample) => sample.role === role && sample.tenant === tenant)
  const answer = await caller(backend)('POST', '/api/sessions/login', { ...user, prefix: `cmp_${tenant}` })
  return caller(backend, String(answer.body.token))
}
