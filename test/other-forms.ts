import type { Backend } from '../backend/backend'

const DAY = /^\d{4}-\d\d-\d\d$/
const MOMENT = /^(\d{4}-\d\d-\d\d) (\d\d:\d\d:\d\d)$/

function otherForm(_: string, value: unknown): unknown {
  if (typeof value === 'number') return String(value)
  if (typeof value === 'boolean') return Number(value)
  if (typeof value !== 'string') return value
  return DAY.test(value) ? `${value}T00:00:00` : value.replace(MOMENT, '$1T$2')
}

/**
 * Lets a back end send the same data in other forms, as the real service may: days with a time, moments with
 * a "T", numbers and ids as text, and switches as 1 and 0.
 */
export function withOtherForms(backend: Backend): Backend {
  const handle: Backend['handle'] = async (request) => {
    // The dates of a bill are sent back as they came.
    const url = request.url.replace(/(payment_date%5B%5D=[\d-]+)T00:00:00/g, '$1')
    const answer = await backend.handle({ ...request, url })
    if (typeof answer.body !== 'string') return answer
    return { ...answer, body: JSON.stringify(JSON.parse(answer.body, otherForm)) }
  }
  return { ...backend, handle }
}

/** Lets a back end send switches as "1" and "0", which count as yes if they are only checked for being empty. */
export function withTextSwitches(backend: Backend): Backend {
  const asText = (_: string, value: unknown) => (typeof value === 'boolean' ? String(Number(value)) : value)
  const handle: Backend['handle'] = async (request) => {
    const answer = await backend.handle(request)
    if (typeof answer.body !== 'string') return answer
    return { ...answer, body: JSON.stringify(JSON.parse(answer.body, asText)) }
  }
  return { ...backend, handle }
}

/**
 * Lists that rule out a duplicate payment. If the server answers 404 to one of them, nothing is saved, so they
 * always arrive.
 */
const NEEDED = /\/check_receipt_(edit_)?exists\//

const isEmptyList = (value: unknown) => Array.isArray(value) && !value.length

/**
 * Lets a back end say in another way that there are no records, as the real service may: with null instead of an
 * empty list, or with a 404.
 */
export function withoutEmptyLists(backend: Backend, instead: null | 404): Backend {
  const handle: Backend['handle'] = async (request) => {
    const answer = await backend.handle(request)
    if (request.method !== 'GET' || typeof answer.body !== 'string' || answer.status >= 300) return answer
    const body = JSON.parse(answer.body)
    if (!isEmptyList(body) && !isEmptyList(body?.data)) return answer
    if (instead && NEEDED.test(request.url)) return answer
    if (instead) return { ...answer, status: instead, body: '{}' }
    return { ...answer, body: JSON.stringify(isEmptyList(body) ? null : { ...body, data: null }) }
  }
  return { ...backend, handle }
}
