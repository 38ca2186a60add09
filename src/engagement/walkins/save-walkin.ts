import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { dayjs } from '@/kit/values/dates'
import { alike, type Id } from '@/kit/values/ids'
import { walkinBody, type WalkinForm } from './walkin'

type NewWalkin = ReturnType<typeof walkinBody> & { branch_id: string }

async function findWalkins(sent: NewWalkin) {
  const answer = await $tenant.get('walkins', { params: { active: true, entity_id: sent.entity } })
  return listOf<NewWalkin & { id: Id }>(answer).filter((row) =>
    alike(row, sent, 'name', 'mobile_no', 'email', 'in_date', 'in_time'),
  )
}

/** Stores one form, however often its user has to try. */
export function walkinSaver(id?: Id) {
  const writer = { user: session.text('USER_ID'), entity: session.text('ENTITY_ID') }
  const change = async (stored: Id, walkin: object) => {
    await $tenant.put(path`/walkins/${stored}`, { walkin })
    return { id: stored }
  }
  const create = createOnce({
    find: findWalkins,
    create: async (walkin: NewWalkin) =>
      (await $tenant.post<{ data: { id: Id } }>('walkins', { walkin })).data.data,
    change: (stored, { branch_id: _, ...walkin }) => change(stored.id, walkin),
  })
  // The moment stays the same over several tries, or the first one could not be found again.
  const arrived = dayjs()

  return async (form: WalkinForm) => {
    if (id) return change(id, walkinBody(form, dayjs().format('HH:mm'), writer))
    const body = walkinBody(form, arrived.format('HH:mm:ss'), writer)
    return create({ ...body, branch_id: session.text('BRANCH_ID') })
  }
}
