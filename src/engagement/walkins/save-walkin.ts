import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { restoreBlanks } from '@/kit/forms/restore-blanks'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { dayjs } from '@/kit/values/dates'
import { isBlank, sameId, sameValues, type Id } from '@/kit/values/ids'
import { fullTime } from '@/kit/values/time-of-day'
import { readWalkins } from './read-walkins'
import { toWalkinForm, walkinBody, type StoredWalkin, type WalkinForm } from './walkin'

type NewWalkin = ReturnType<typeof walkinBody> & { branch_id: string }

const writer = () => ({ user: session.text('USER_ID'), entity: session.text('ENTITY_ID') })

const putWalkin = (id: Id, walkin: object) => $tenant.put(path`/walkins/${id}`, { walkin })

async function findWalkins(sent: NewWalkin) {
  const day = { from_date: sent.in_date, to_date: sent.in_date }
  return listOf<NewWalkin & { id: Id }>(await readWalkins(day, [sent.created_by])).filter(
    (row) =>
      fullTime(row.in_time) === fullTime(sent.in_time) && sameValues(row, sent, 'name', 'mobile_no', 'email'),
  )
}

/**
 * Returns a function that saves a new walk-in and returns its id if the server sends one. Retries do not add
 * a second one.
 */
export function walkinAdder() {
  const create = createOnce({
    find: findWalkins,
    // No older walk-in can match, because no one comes in twice in the same minute.
    known: () => [],
    create: async (walkin: NewWalkin): Promise<{ id: Id } | undefined> =>
      (await $tenant.post('walkins', { walkin })).data?.data ?? undefined,
    change: ({ id }, { branch_id: _, ...walkin }) => putWalkin(id, walkin),
  })
  // All attempts send the same time, because it identifies a walk-in whose response was lost.
  const arrived = dayjs().format('HH:mm:ss')

  return async (form: WalkinForm) =>
    (await create({ ...walkinBody(form, arrived, writer()), branch_id: session.text('BRANCH_ID') }))?.id
}

/**
 * Saves the changes to a walk-in. Fields that could not be loaded keep their saved values. `isPartial` says
 * that the product is one of them.
 */
export function changeWalkin(id: Id, form: WalkinForm, stored: Partial<StoredWalkin>, isPartial: boolean) {
  const shown = walkinBody(toWalkinForm(stored), '', writer())
  const walkin: Partial<typeof shown> = restoreBlanks(
    walkinBody(form, dayjs().format('HH:mm'), writer()),
    shown,
    stored,
  )
  const keepsProduct = isPartial && isBlank(form.subdivision_id)
  if (keepsProduct && sameId(form.division_id, stored.division_id)) delete walkin.division_id
  // A product of the previous division must not stay under a new one.
  if ('division_id' in walkin) walkin.subdivision_id ??= null
  // The walk-in still belongs to whoever added it. If that is unknown, the server keeps what it has.
  return putWalkin(id, { ...walkin, created_by: stored.created_by ?? undefined })
}
