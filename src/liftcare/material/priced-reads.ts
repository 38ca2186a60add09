import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { askInPages, NOTHING } from '../lists/scoped-list'
import type { PricedLine } from './prices'

/** What a priced request says above its lines. */
export interface Heading {
  lift_code: string | null
  mr_type: string | null
  policy_type: string | null
  ticket_ref: string | null
  customer_name: string | null
  branch: string | null
}

export interface Quotation extends Heading {
  id: Id
  quotation_no: string
  version: number
  status: string
  total_amt: string | number
}

export const readQuotation = async (id: Id) =>
  (await $tenant.get(path`get_mr_quotation/${id}`)).data.data as Quotation

/** A line of a quotation, as it is read. */
export interface QuotedLine extends PricedLine {
  mqi_id: Id
  mr_quotation_id: Id
  mr_id: Id
  mr_item_id: Id
  version: number
}

export const readQuotedLines = async (quotationId: Id) =>
  listOf<QuotedLine>(await $tenant.get(path`get_mr_quotation_items/${quotationId}`)).map((line) => ({
    ...line,
    id: line.mqi_id,
  }))

/** What waits or is approved in a list of quotations or of contracts. */
export async function readPriced<Row>(address: string): Promise<Row[]> {
  const readState = (status: string) =>
    askInPages<Row>({ page: 1, size: 50, whole: true }, async (page, pageSize) => {
      const params = {
        status,
        logged_user_id: session.number('USER_ID'),
        page,
        pageSize,
        is_off_set: 'true',
        count_flag: 'true',
        search_Text_value: NOTHING,
      }
      return (await $tenant.get(address, { params })).data
    })
  const all = await Promise.all(['Pending', 'Approved'].map(readState))
  return all.flatMap((answer) => listOf<Row>(answer))
}
