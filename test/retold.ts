import type { Backend } from '../backend/backend'

type Told = Record<string, unknown>

/** The same back end, which answers some address otherwise: services may tell less than this one, or more. */
export function retold(backend: Backend, address: string, tell: (answer: Told) => Told): Backend {
  const handle: Backend['handle'] = async (request) => {
    const answer = await backend.handle(request)
    if (answer.status >= 300 || !request.url.includes(address)) return answer
    return { ...answer, body: JSON.stringify(tell(JSON.parse(String(answer.body)) as Told)) }
  }
  return { ...backend, handle }
}

/** Each of its rows, or its only record, changed. */
export const eachRow =
  (change: (row: Told) => Told) =>
  ({ data, ...others }: Told): Told => ({
    ...others,
    data: Array.isArray(data) ? (data as Told[]).map(change) : change(data as Told),
  })

/** Its rows, or those under another name, each without some members. */
export const without =
  (members: readonly string[], list = 'data') =>
  (answer: Told): Told => ({
    ...answer,
    [list]: (answer[list] as Told[]).map((row) =>
      Object.fromEntries(Object.entries(row).filter(([name]) => !members.includes(name))),
    ),
  })
