import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { pageOf, type ListQuery } from '@/kit/lists/record-rows'
import { fitsOneAddress } from '@/kit/requests/batches'
import { rowsOrNone } from '@/kit/requests/list-of'
import { joinedById, pagesOfWhole, readInBatches } from '@/kit/requests/read-in-batches'
import type { Id } from '@/kit/values/ids'

export type Page = Pick<ListQuery, 'page' | 'size'>

/** Loads the records of these people, one page or all, and their total number. */
export async function readOfTeam<Row extends object>(
  address: string,
  filters: object,
  people: readonly Id[],
  page?: Page,
) {
  if (fitsOneAddress(people)) return readPart<Row>(address, filters, people, page)
  const answers = await readInBatches(people, async (portion) => {
    const { data, count } = (await readPart<Row>(address, filters, portion)).data
    if (data.length < count) throw new Error('Some of the records are missing')
    return data
  })
  const rows = joinedById(answers)
  return { data: { data: page ? pageOf(rows, page) : rows, count: rows.length } }
}

/**
 * Returns a function like `readOfTeam` for a list with pages. The rows of a large team can only be loaded all
 * at once, so they are kept for its later pages. Page 1 always loads them again.
 */
export function teamPages<Row extends object>(address: string) {
  const readPage = pagesOfWhole<Row>()
  return (filters: object, people: readonly Id[], page?: Page) => {
    if (!page || fitsOneAddress(people)) return readOfTeam<Row>(address, filters, people, page)
    const readAll = async () => (await readOfTeam<Row>(address, filters, people)).data.data
    return readPage(page, filters, readAll)
  }
}

async function readPart<Row>(address: string, filters: object, people: readonly Id[], page?: Page) {
  const params = {
    ...filters,
    user_id: people.length ? people : 'nouser',
    entity_id: session.text('ENTITY_ID'),
  }
  const read = (part: object) => $tenant.get(address, { params: { ...params, ...part } })
  const total = rowsOrNone<{ count: number | string }>(
    read({ page: 'no_data', size: 'no_data', count: 'true' }),
  ).then(([first]) => Number(first?.count ?? 0))
  const asked = page ?? { page: 1, size: Math.max(await total, 1) }
  const [count, data] = await Promise.all([total, rowsOrNone<Row>(read({ ...asked, count: 'false' }))])
  return { data: { data, count } }
}
