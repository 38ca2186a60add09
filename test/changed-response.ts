import type { Backend } from '../backend/backend'

type Body = Record<string, unknown>

/** Changes the responses from one address, as the real service may send more or fewer fields. */
export function withChangedResponse(
  backend: Backend,
  address: string,
  change: (body: Body) => Body,
): Backend {
  const handle: Backend['handle'] = async (request) => {
    const answer = await backend.handle(request)
    if (answer.status >= 300 || !request.url.includes(address)) return answer
    return { ...answer, body: JSON.stringify(change(JSON.parse(String(answer.body)) as Body)) }
  }
  return { ...backend, handle }
}

/** Changes each row of a response, or its only record. */
export const eachRow =
  (change: (row: Body) => Body) =>
  ({ data, ...others }: Body): Body => ({
    ...others,
    data: Array.isArray(data) ? (data as Body[]).map(change) : change(data as Body),
  })

/** Removes fields from the rows of a response. `list` is the key that holds the rows. */
export const without =
  (members: readonly string[], list = 'data') =>
  (answer: Body): Body => ({
    ...answer,
    [list]: (answer[list] as Body[]).map((row) =>
      Object.fromEntries(Object.entries(row).filter(([name]) => !members.includes(name))),
    ),
  })
