import { session } from '@/frame/session/session'
import { sameId, type Id } from '@/kit/values/ids'
import { readListed } from '../../lists/scoped-list'
import { contractIncomplete } from '../list/contract-lists'
import { readStoredContract } from '../stored-contract'

/** Loads the contracts of a customer that have not been submitted yet. */
export async function readDrafts(customer_id: Id) {
  const listed = await readListed(contractIncomplete(), { customername_id: [customer_id] })
  return Promise.all(listed.map(({ id }) => readStoredContract(id)))
}

/** Returns a draft that the user has begun for any of these lifts. */
export async function readOwnDraft(customer_id: Id, lifts: readonly Id[]) {
  const drafts = (await readDrafts(customer_id)).map(({ data }) => data)
  return drafts.find(
    ({ created_by, lift_ids }) =>
      sameId(created_by, session.number('USER_ID')) &&
      lift_ids.some((id) => lifts.some((lift) => sameId(lift, id))),
  )
}
