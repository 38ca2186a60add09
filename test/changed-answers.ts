import type { Backend } from '../backend/backend'

/** Has the answers of an address say something else, as another service might: `change` gets their rows. */
export function changeAnswers(backend: Backend, address: string, change: (row: object) => object) {
  const { handle } = backend
  backend.handle = async (request, ...more) => {
    const answer = await handle(request, ...more)
    if (!request.url.includes(address) || answer.status >= 300) return answer
    const { data, ...others } = JSON.parse(String(answer.body)) as { data: object[] | object }
    const changed = Array.isArray(data) ? data.map(change) : change(data)
    return { ...answer, body: JSON.stringify({ ...others, data: changed }) }
  }
}
