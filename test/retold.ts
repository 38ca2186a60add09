import type { Backend } from '../backend/backend'

type Told = Record<string, unknown>

/** Changes the responses from one address, as the real service may send more or fewer fields. */
export function retold(backend: Backend, address: string, tell: (answer: Told) => Told): Backend {
  const handle: Backend['handle'] = async (request) => {
    const answer = await backend.handle(request)
    if (answer.status >= 300 || !request.url.includes(address)) return answer
    return { ...answer, body: JSON.stringify(tell(JSON.parse(String(answer.body)) as Told)) }
  }
  return { ...backend, handle }
}

/** Changes each row of a response, or its only record. */
export const eachRow =
  (change: (row: Told) => Told) =>
  ({ data, ...others }: Told): Told => ({
    ...others,
    data: Array.isArray(data) ? (data as Told[]).map(change) : change(data as Told),
  })

/** Removes fields from the rows of a response. `list` is the key that holds the rows. */
export const without =
  (members: readonly string[], list = 'data') =>
  (answer: Told): Told => ({
    ...answer,
    [list]: (answer[list] as Told[]).map((row) =>
      Object.fromEntries(Object.entries(row).filter(([name]) => !members.includes(name))),
    ),
  })
