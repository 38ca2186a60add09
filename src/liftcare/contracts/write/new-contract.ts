import { ref } from 'vue'
import { ownEntity, type OfEntity } from '@/approvals/own-entity'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runOnce } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { foundOrNone } from '@/kit/requests/rejections'
import { sameId, type Id } from '@/kit/values/ids'
import { readDrafts } from './drafts'

/** The customer, the lifts and the quotation for which a contract is created. */
interface Sought {
  customer_id: number
  lift_ids: readonly number[]
  quotation_detail_id?: number
}

const hasSame = (ids: readonly Id[], others: readonly Id[]) =>
  ids.length === others.length && ids.every((id) => others.some((other) => sameId(id, other)))

/** Loads matching drafts that have no periods yet. */
async function readEmptyDrafts({ customer_id, lift_ids, quotation_detail_id }: Sought) {
  return (await readDrafts(customer_id)).flatMap(({ data, amc_period }) => {
    const isFor = sameId(data.quotation_detail_id ?? null, quotation_detail_id ?? null)
    return isFor && !amc_period.length && hasSame(data.lift_ids, lift_ids) ? data : []
  })
}

/**
 * Creates a contract once, with the first save that needs it. The server assigns its number. `source` is the
 * quotation from which it is made.
 */
export function newContract(sought: Sought, source: OfEntity = {}) {
  const user = session.number('USER_ID')
  const create = createOnce({
    find: readEmptyDrafts,
    // An empty draft from an earlier visit can be used like a new contract.
    known: () => [],
    create: async (contract_details: Sought) =>
      (await $api.post<{ data: { id: number } }>('contract_details/', { contract_details })).data.data,
  })

  const id = ref(0)
  return {
    id: () => id.value,
    create: runOnce({
      failure: 'The contract was not saved.',
      async run() {
        const { customer_id, lift_ids, quotation_detail_id } = sought
        const head = {
          customer_id,
          lift_ids,
          quotation_detail_id,
          status: 'Contract Incomplete',
          entity_id: session.number('ENTITY_ID'),
          ...ownEntity(source),
          created_by: user,
          updated_by: user,
        }
        // An earlier visit may have created the contract for this quotation and stopped there.
        const [draft] = quotation_detail_id ? await foundOrNone(readEmptyDrafts(sought)) : []
        id.value = (draft ?? (await create(head))).id
      },
    }),
  }
}
