import { readUserScope, scopeInAddress } from '@/frame/people/user-scope'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { foundOrNone } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import type { StoredApprovalRow } from './rows'

interface PendingCustomer {
  id: Id
  customername: string
  approval_process?: StoredApprovalRow[] | null
}

/** Loads the customers that wait for approval, including those in the additional branches of the user. */
export async function readPendingCustomers(): Promise<PendingCustomer[]> {
  // Without these branches, the list still includes the user's main branch.
  const secondary_branch = await foundOrNone(readUserScope().then((scope) => [scope.secondary_branch].flat()))
  const asked = {
    active: true,
    entity_id: session.text('ENTITY_ID'),
    status: 'Pending',
    user_id: session.number('USER_ID'),
  }
  const params = { ...asked, ...scopeInAddress({ secondary_branch }) }
  return rowsOrNone<PendingCustomer>($api.get('customer_dtl', { params }))
}
