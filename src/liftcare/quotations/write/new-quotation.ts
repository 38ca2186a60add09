import { closedQuotations } from '@/approvals/kinds'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ExplainedError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { dayjs } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { isDraft } from '../unfinished'

interface ListedQuotation {
  id: number
  quotation_no: string
  customer_id: number
  lift_ids: number[] | null
  status: string
  created_by?: number
}

/** A quotation as it is created. Its rows are saved afterwards. */
export interface NewQuotation {
  customer_id: number
  entity_id: number | null
  lift_ids: readonly number[]
  /** Only the format matters, because the server inserts the next number. */
  quotation_no: string
  status: string
  created_by: number | null
  updated_by: number | null
}

export const readQuotations = () => rowsOrNone<ListedQuotation>($api.get('/quotation_details'))

/** Whether any of the lifts already has a quotation, such as the one that the user has just created. */
export const areQuoted = (quotations: readonly ListedQuotation[], lifts: readonly number[]) =>
  quotations.some(
    ({ status, lift_ids }) =>
      !closedQuotations.has(status) && lift_ids?.some((id) => lifts.includes(Number(id))),
  )

/** Returns the user's own draft for any of these lifts. */
export const ownDraft = (quotations: readonly ListedQuotation[], lifts: readonly number[]) =>
  quotations.find(
    (one) => isDraft(one) && sameId(one.created_by, session.number('USER_ID')) && areQuoted([one], lifts),
  )

/** Returns the author and the entity of a new quotation. */
export const ofAuthor = () => {
  const user = session.number('USER_ID')
  return { entity_id: session.number('ENTITY_ID'), created_by: user, updated_by: user }
}

export const yearNow = () => dayjs().format('YYYY')

const isSame = (one: readonly Id[], other: readonly Id[]) =>
  one.length === other.length && one.every((id, place) => sameId(id, other[place]))

/**
 * Returns a function that creates one quotation, even if responses are lost. `known` are the quotations that
 * existed when the page was opened. If the lifts have received another one since, the user is warned first.
 */
export function quotationCreator<Sent extends NewQuotation>(known: readonly ListedQuotation[]) {
  let former = known
  let isChecked = false
  const create = createOnce({
    known: () => former,
    find: async ({ customer_id, lift_ids }: Sent) =>
      (await readQuotations()).filter(
        (one) => sameId(one.customer_id, customer_id) && isSame(one.lift_ids ?? [], lift_ids),
      ),
    create: async (quotation_details: Sent) =>
      (await $api.post<{ data: { id: number } }>('quotation_details/', { quotation_details })).data.data,
    // The quotation keeps the number that the server has given it.
    change: ({ id }, { quotation_no: _, ...corrected }) =>
      $api.put(path`quotation_details/${id}`, { quotation_details: { ...corrected, changed: true } }),
  })

  async function check(lifts: readonly number[]) {
    // There can be tens of thousands.
    const ids = new Set(known.map(({ id }) => String(id)))
    const isNew = ({ id }: ListedQuotation) => !ids.has(String(id))
    former = await refreshed(known, readQuotations)
    isChecked = true
    if (areQuoted(former.filter(isNew), lifts))
      throw new ExplainedError(
        'Some of its lifts have received another quotation in the meantime. Try again if they need both.',
      )
  }

  return async (sent: Sent) => {
    if (!isChecked) await check(sent.lift_ids)
    return create(sent)
  }
}
