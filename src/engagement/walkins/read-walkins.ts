import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { pageOf, type ListQuery } from '@/kit/lists/record-rows'
import { rowsOrNone } from '@/kit/requests/list-of'
import { readInBatches, joinedById } from '@/kit/requests/read-in-batches'
import { fitsOneAddress } from '@/kit/requests/batches'
import type { Id } from '@/kit/values/ids'
import type { Walkin } from './walkin'

interface Days {
  from_date?: string | null
  to_date?: string | null
}

type Page = Pick<ListQuery, 'page' | 'size'>

/** Loads the walk-ins that these people have recorded, one page or all, and their total number. */
export async function readWalkins(days: Days, people: readonly Id[], page?: Page) {
  if (fitsOneAddress(people)) return readNoted(days, people, page)
  const answers = await readInBatches(people, async (portion) => {
    const { data, count } = (await readNoted(days, portion)).data
    if (data.length < count) throw new Error('Some of the walk-ins are missing')
    return data
  })
  const rows = joinedById(answers)
  return { data: { data: page ? pageOf(rows, page) : rows, count: rows.length } }
}

async function readNoted(days: Days, people: readonly Id[], page?: Page) {
  const filters = {
    live_date: 'noDate',
    from_date: days.from_date || 'fromDate',
    to_date: days.to_date || 'toDate',
    user_id: people.length ? people : 'nouser',
    entity_id: session.text('ENTITY_ID'),
  }
  const read = (part: object) => $tenant.get('getWalkins/filter', { params: { ...filters, ...part } })
  const [total] = await rowsOrNone<{ count: number | string }>(
    read({ page: 'no_data', size: 'no_data', count: 'true' }),
  )
  const count = Number(total?.count ?? 0)
  const rows = read({ ...(page ?? { page: 1, size: Math.max(count, 1) }), count: 'false' })
  return { data: { data: await rowsOrNone<Walkin>(rows), count } }
}
