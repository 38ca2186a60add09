import { useTeam } from '@/frame/people/use-team'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { noneIfMissing, rowsOrNone } from '@/kit/requests/list-of'
import { sameValues, type Id } from '@/kit/values/ids'
import { readUserScope, scopeInAddress } from '../lists/user-scope'
import { readApprovedCustomers } from './approved-customers'
import { formOf, readCustomer, type Customer, type CustomerFields } from './customer'

const readApproved = async () => noneIfMissing(readApprovedCustomers(await useTeam().read()))

/** Loads the customers that wait for approval, including those in the additional branches of the user. */
async function readPending() {
  const { secondary_branch } = await readUserScope()
  const asked = {
    active: true,
    entity_id: session.text('ENTITY_ID'),
    status: 'Pending',
    user_id: session.number('USER_ID'),
  }
  const params = { ...asked, ...scopeInAddress({ secondary_branch }) }
  return rowsOrNone<{ id: Id; customername: string }>($api.get('customer_dtl', { params }))
}

/** Finds saved customers that match the one sent, in case the response was lost. */
export async function customersLike(
  sent: CustomerFields & { created_by: Id | null },
  isApproved: boolean,
): Promise<Customer[]> {
  const listed = await (isApproved ? readApproved() : readPending())
  const named = listed.filter(({ customername }) => customername === sent.customername)
  const stored = await Promise.all(named.map(({ id }) => readCustomer(id)))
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
