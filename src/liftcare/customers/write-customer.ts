import { actingUser, firstStatus } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { createOnce } from '@/kit/requests/create-once'
import { path } from '@/kit/requests/path'
import { changeShared, sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { ADDRESS_NAMED } from '../address/address'
import { savedIn } from '../answered'
import { bodyOf, customersLike, formOf, readCustomer, type Customer, type CustomerFields } from './customer'

/** What the user is told of when somebody else has changed it as well. */
const NAMED = {
  customername: 'the name',
  billingname: 'the billing name',
  branch: 'the branch',
  ...ADDRESS_NAMED,
  area: 'the address',
  gstno: 'the GST number',
}
const sharedForm = (form: CustomerFields) => sharedEntries(form, NAMED, 'other details')

const put = async (id: Id, customer_dtl: object) =>
  savedIn<Customer>(await $api.put(path`customer_dtl/${id}`, { customer_dtl }))

/** Nobody has to agree to customers: one that was rejected before counts as approved, like a new one. */
export const approveCustomer = (id: Id) => put(id, firstStatus([], actingUser()))

/** No older customer has its GST number, which was free just before, or a document that was named for this one. */
const isUnique = ({ gstno, gst_card, pan_card, tan_card, aadhar_card, urd_details }: CustomerFields) =>
  [gstno, gst_card, pan_card, tan_card, aadhar_card, urd_details].some(Boolean)

/**
 * Stores one customer, at every save what is entered then, and answers it as stored. A new one is created once, with the
 * status that it has from the beginning.
 */
export function customerWriter(stored: Customer | undefined, firstStatus: () => { status?: string }) {
  let customer = stored
  /** What others change counts from the last save on. */
  let merge = stored && sharedForm(formOf(stored))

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
        put(held.id, { ...bodyOf(merge ? merge(form, formOf(now)) : form, now), status: now.status }),
    })

  async function write(entries: CustomerFields): Promise<Customer> {
    const form = { ...entries }
    entered = form
    customer = customer
      ? await change(customer, form)
      : await create({ ...form, created_by: session.number('USER_ID') })
    merge = sharedForm(form)
    return customer
  }

  return Object.assign(write, {
    /** Whether a GST number is, or perhaps is, that of this customer already. */
    isOwnGst: (number: string) => number === (customer ?? create.tried())?.gstno,
  })
}
