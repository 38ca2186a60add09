import { ref } from 'vue'
import { $api } from '@/frame/http'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'

/** For what and whom a contract is made. */
interface Sought {
  customer_id: number
  lift_ids: readonly number[]
  quotation_detail_id?: number
}

interface Draft extends Sought {
  id: number
  created_by?: number
}

/** The contracts of a customer that nobody has submitted yet. */
async function readDrafts(customer_id: number): Promise<{ id: number }[]> {
  const params = { active: true, customername_id: [customer_id], is_off_set: 'false' }
  return listOf(await $api.get('/get_incomplete_contract', { params }))
}

async function readDraft(contract_detail_id: number) {
  const params = { contract_detail_id, version: 0, view_screen: true }
  return (await $api.get<{ data: Draft }>('/contract_details_edit', { params })).data.data
}

const hasSame = (ids: readonly Id[], others: readonly Id[]) =>
  ids.length === others.length && ids.every((id) => others.some((other) => sameId(id, other)))

/** A step that is taken once, however often the press is repeated to which it belongs. */
export function once(step: Step): Step {
  let isDone = false
  return {
    ...step,
    async run(sent) {
      if (isDone) return
      await step.run(sent)
      isDone = true
    },
  }
}

/** Creates a contract, once, with the first press that needs it. Its number is the back end's. */
export async function newContract({ customer_id, lift_ids, quotation_detail_id }: Sought) {
  const known = await readDrafts(customer_id)
  const user = session.number('USER_ID')
  const isNew = ({ id }: { id: number }) => !known.some((one) => sameId(one.id, id))
  async function alike(drafts: readonly { id: number }[]) {
    const all = await Promise.all(drafts.map(({ id }) => readDraft(id)))
    return all.filter(
      (draft) =>
        hasSame(draft.lift_ids, lift_ids) &&
        sameId(draft.quotation_detail_id ?? null, quotation_detail_id ?? null),
    )
  }
  const create = createOnce({
    known: () => known,
    find: async () => alike((await readDrafts(customer_id)).filter(isNew)),
    create: async (contract_details: Sought) =>
      (await $api.post<{ data: { id: number } }>('contract_details/', { contract_details })).data.data,
  })

  const id = ref(0)
  return {
    id: () => id.value,
    create: once({
      failure: 'The contract is not saved.',
      async run() {
        const head = {
          ...{ customer_id, lift_ids, quotation_detail_id, status: 'Contract Incomplete' },
          ...{ entity_id: session.number('ENTITY_ID'), created_by: user, updated_by: user },
        }
        // An earlier visit may have begun with the contract of a quotation and gone no further.
        const [begun] = quotation_detail_id ? await alike(await readDrafts(customer_id)) : []
        id.value = (begun ?? (await create(head))).id
      },
    }),
  }
}
