import { actingUser, firstStatus } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { ADDRESS_NAMED } from '../address/address'
import { savedIn } from '../answered'
import { bodyOf, formOf, readCustomer, type Customer, type CustomerFields } from './customer'
import { customersLike } from './customers-like'

/** Fields that are named in the message if someone else has changed them too. */
const NAMED = {
  customername: 'the name',
  billingname: 'the billing name',
  branch: 'the branch',
  ...ADDRESS_NAMED,
  area: 'the address',
  gstno: 'the GST number',
}
const sharedForm = (form: CustomerFields) => sharedEntries(form, NAMED, 'other details')

/**
 * Fills in the billing name as it is saved. Otherwise, the merge would take it for a change of someone else.
 */
const withBilling = (form: CustomerFields): CustomerFields => ({
  ...form,
  billingname: form.billingname || form.customername,
})

const put = async (id: Id, customer_dtl: object) =>
  savedIn<Customer>(await $api.put(path`customer_dtl/${id}`, { customer_dtl }))

/** Marks a rejected customer as approved. For use if customers no longer need approval. */
export const approveCustomer = (id: Id) => put(id, firstStatus([], actingUser()))

/**
 * Whether the customer has a GST number or a document. Either of them distinguishes it from older customers.
 */
const isUnique = ({ gstno, gst_card, pan_card, tan_card, aadhar_card, urd_details }: CustomerFields) =>
  [gstno, gst_card, pan_card, tan_card, aadhar_card, urd_details].some(Boolean)

/**
 * Returns a function that saves a customer with its current entries, and returns it as saved. A new customer
 * is created only once, with the status from `firstStatus`.
 */
export function customerWriter(stored: Customer | undefined, firstStatus: () => { status?: string }) {
  let customer = stored
  /** Merges the entries with the changes of others since the last save. */
  let merge = stored && sharedForm(withBilling(formOf(stored)))

  let entered: CustomerFields
  const create = createOnce({
    known: () => (isUnique(entered) ? [] : undefined),
    find: (sent: CustomerFields & { created_by: Id | null }) =>
      customersLike(sent, firstStatus().status === 'Approved'),
    create: async ({ created_by, ...form }) =>
      savedIn<Customer>(
        await $api.post('customer_dtl', {
          customer_dtl: { ...bodyOf(form), created_by, status: '', ...firstStatus() },
        }),
      ),
    change: ({ id }, { created_by: _, ...form }) => put(id, { ...bodyOf(form), id }),
  })

  const change = (held: Customer, form: CustomerFields) =>
    changeShared({
      held,
      look: (): Promise<Customer> => readCustomer(held.id),
      write: (now) =>
        put(held.id, {
          ...bodyOf(merge ? merge(form, withBilling(formOf(now))) : form, now),
          status: now.status,
        }),
    })

  async function write(entries: CustomerFields): Promise<Customer> {
    const form = withBilling(entries)
    entered = form
    customer = customer
      ? await change(customer, form)
      : await create({ ...form, created_by: session.number('USER_ID') })
    merge = sharedForm(form)
    return customer
  }

  return Object.assign(write, {
    /** Whether a GST number belongs to this customer, or may belong to it after a lost response. */
    isOwnGst: (number: string) => number === (customer ?? create.tried())?.gstno?.toUpperCase(),
  })
}
