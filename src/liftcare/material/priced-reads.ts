import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { askInPages, NOTHING } from '../lists/scoped-list'
import type { PricedLine } from './prices'

/** The facts above the lines of a material quotation or contract. */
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

/** A saved line of a quotation. */
export interface QuotedLine extends PricedLine {
  mqi_id: Id
  mr_quotation_id: Id
  mr_id: Id
  mr_item_id: Id
  version: number
  /** The ids of older versions of this line, which remain if a save was interrupted. */
  outdated: Id[]
}

const isOlder = (line: QuotedLine, than: QuotedLine) => Number(line.version) < Number(than.version)

/** Loads the lines of a quotation. Only the latest version for each requested item counts. */
export async function readQuotedLines(quotationId: Id): Promise<QuotedLine[]> {
  const all = listOf<QuotedLine>(await $tenant.get(path`get_mr_quotation_items/${quotationId}`))
  return all.flatMap((line) => {
    const ofItem = all.filter(({ mr_item_id }) => sameId(mr_item_id, line.mr_item_id))
    if (ofItem.some((other) => isOlder(line, other))) return []
    const outdated = ofItem.filter((other) => isOlder(other, line)).map(({ mqi_id }) => mqi_id)
    return { ...line, id: line.mqi_id, outdated }
  })
}

/**
 * Loads the lines for a new contract, without older versions. The response itself does not show the versions.
 */
export async function readContractLines(quotationId: Id): Promise<PricedLine[]> {
  const [lines, quoted] = await Promise.all([
    $tenant.get(path`get_mr_itemsForcontract/${quotationId}`),
    readQuotedLines(quotationId),
  ])
  const outdated = quoted.flatMap((line) => line.outdated)
  return listOf<PricedLine>(lines).filter(({ id }) => !outdated.some((old) => sameId(old, id)))
}

/** Loads all pending and approved quotations or contracts. */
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
