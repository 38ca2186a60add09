import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import { sameValues, type Id } from '@/kit/values/ids'
import { ownLifts, type Reference } from '../reference'
import { bodyOf, formOf, readLift, type Lift, type LiftBody, type LiftFields } from './lift'

/** Fields that are named in the message if someone else has changed them too. */
const NAMED = {
  customer_id: 'the customer',
  building_id: 'the building',
  route_no: 'the route',
  cust_handover_date: 'the handover date',
  sales_tcv: 'the contract value',
}
const sharedForm = (form: LiftFields) => sharedEntries(form, NAMED, 'other details')

interface Record {
  /** Returns the fields to save, given the latest saved state of the lift. */
  record: (body: LiftBody, now: Lift) => object
  /** Returns why the lift can no longer be saved, given its latest saved state. */
  obstacle?: (now: Lift) => string | false
}

/**
 * Returns a function that saves a lift with its current entries and returns its id. A new lift is created
 * only once.
 */
export function liftWriter(stored: Lift | undefined, firstStatus: () => object) {
  let lift = stored
  /** Merges the entries with the changes of others since the last save. */
  let merge = stored && sharedForm(formOf(stored))

  const put = (lift_id: Id, lift: object) =>
    $api.put(path`lift/${lift_id}`, { lift: { ...lift, updated_by: session.number('USER_ID') } })

  const create = createOnce({
    find: (sent: LiftFields) => ownLifts(sent),
    // No lifts need to be excluded: a moment ago, none had this reference.
    known: () => [],
    create: async (form) => {
      const lift = { ...bodyOf(form), created_by: session.number('USER_ID'), ...firstStatus() }
      return (await $api.post('lift', { lift })).data.data as { id: number }
    },
    change: (lift, form) => put(lift.id, bodyOf(form)),
  })

  return {
    /** Whether a reference belongs to this lift, or may belong to it after a lost response. */
    isOwn: (reference: Reference) =>
      [lift, create.tried()].some(
        (own) => own && sameValues(own, reference, 'reference_type', 'reference_type_value'),
      ),

    async write(entries: LiftFields, { record, obstacle }: Record): Promise<Id> {
      const form = { ...entries }
      const held = lift
      if (held)
        await changeShared({
          held,
          look: () => readLift(held.id),
          obstacle,
          write: (now) => put(held.id, record(bodyOf(merge!(form, formOf(now)), now), now)),
        })
      const id = held?.id ?? (await create(form)).id
      merge = sharedForm(form)
      lift = { ...held, ...form, id } as Lift
      return id
    },
  }
}
