import { $api } from '@/frame/requests/http'
import { readActiveRecords } from '@/frame/requests/record-list'
import { path } from '@/kit/requests/path'
import { sameId } from '@/kit/values/ids'
import type { AgreementCustomer } from '../../schedules/stored'

/** Loads a customer and replaces the id of the branch with its name. */
export async function readCustomer(id: number): Promise<AgreementCustomer> {
  const [answer, branches] = await Promise.all([
    $api.get<{ data: AgreementCustomer }>(path`/customer_dtl/${id}`),
    readActiveRecords('branch_mstr'),
  ])
  const customer = answer.data.data
  const branch = branches.find((one) => sameId(one.id, customer.branch))?.name ?? customer.branch
  return { ...customer, branch }
}
