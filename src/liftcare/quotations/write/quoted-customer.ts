import { $api } from '@/frame/requests/http'
import { readActiveRecords } from '@/frame/requests/record-list'
import { path } from '@/kit/requests/path'
import { ifVisible } from '@/kit/requests/rejections'
import { sameId, toId } from '@/kit/values/ids'
import type { AgreementCustomer } from '../../schedules/stored'

/** Loads a customer and replaces the id of the branch with its name, or with null if that is unknown. */
export async function readCustomer(id: number): Promise<AgreementCustomer> {
  const [answer, branches = []] = await Promise.all([
    $api.get<{ data: AgreementCustomer }>(path`/customer_dtl/${id}`),
    ifVisible(readActiveRecords('branch_mstr')),
  ])
  const customer = answer.data.data
  const named = typeof toId(customer.branch) === 'string' ? customer.branch : null
  const branch = branches.find((one) => sameId(one.id, customer.branch))?.name ?? named
  return { ...customer, branch }
}
