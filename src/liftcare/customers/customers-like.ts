/*
 * Looks for customers already saved with the same details as a form that was sent, narrowing by
 * name before comparing whole records.
 */
import { readPendingCustomers } from '@/approvals/pending-customers'
import { useTeam } from '@/frame/people/use-team'
import { sameValues, type Id } from '@/kit/values/ids'
import { readApprovedCustomers } from './approved-customers'
import { formOf, readCustomer, type Customer, type CustomerFields } from './customer'

const readApproved = async () => readApprovedCustomers(await useTeam().read())

/** Finds saved customers that match the one sent, in case the response was lost. */
export async function customersLike(
  sent: CustomerFields & { created_by: Id | null },
  isApproved: boolean,
): Promise<Customer[]> {
  const listed = await (isApproved ? readApproved() : readPendingCustomers())
  const named = listed.filter(({ customername }) => customername === sent.customername)
  // Each customer with the same name costs one request, and a single failed read rejects the whole
  // search.
  const stored = await Promise.all(named.map(({ id }) => readCustomer(id)))
  // `formOf` gives stored numbers the form's capitals and spacing before they are compared. The
  // lowest id comes first, by number: 9 before 10.
  return stored
    .filter((one) =>
      sameValues(
        formOf(one),
        sent,
        'gstno',
        'panno',
        'tanno',
        'aadhaarno',
        'gst_card',
        'pan_card',
        'tan_card',
        'aadhar_card',
        'urd_details',
      ),
    )
    .sort((one, other) => Number(one.id) - Number(other.id))
}
