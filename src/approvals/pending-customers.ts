import { readUserScope, scopeInAddress } from '@/frame/people/user-scope'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import type { Id } from '@/kit/values/ids'
import type { StoredApprovalRow } from './rows'

interface PendingCustomer {
  id: Id
  customername: string
  approval_process?: StoredApprovalRow[] | null
}

/** Loads the customers that wait for approval, including those in the additional branches of the user. */
export async function readPendingCustomers(): Promise<PendingCustomer[]> {
  const { secondary_branch } = await readUserScope()
  const asked = {
    active: true,
    entity_id: session.text('ENTITY_ID'),
    status: 'Pending',
    user_id: session.number('USER_ID'),
  }
  const params = { ...asked, ...scopeInAddress({ secondary_branch }) }
  return rowsOrNone<PendingCustomer>($api.get('customer_dtl', { params }))
}
