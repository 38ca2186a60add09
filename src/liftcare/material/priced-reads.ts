import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import { isOff, isOn } from '@/kit/values/switches'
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
  active?: unknown
  /** The ids of older versions of this line, which remain if a save was interrupted. */
  outdated: Id[]
}

const isOlder = (line: QuotedLine, than: QuotedLine) => Number(line.version) < Number(than.version)

async function readSavedLines(quotationId: Id) {
  const all = listOf<QuotedLine>(await $tenant.get(path`get_mr_quotation_items/${quotationId}`))
  const [removed, active] = [
    all.filter((line) => isOff(line.active)),
    all.filter((line) => !isOff(line.active)),
  ]
  const lines = active.flatMap((line) => {
    const ofItem = active.filter(({ mr_item_id }) => sameId(mr_item_id, line.mr_item_id))
    if (ofItem.some((other) => isOlder(line, other))) return []
    const outdated = ofItem.filter((other) => isOlder(other, line)).map(({ mqi_id }) => mqi_id)
    return { ...line, id: line.mqi_id, outdated }
  })
  return { lines, removed: removed.map(({ mqi_id }) => mqi_id) }
}

/** Loads the lines of a quotation. Only the latest version for each requested item counts. */
export const readQuotedLines = async (quotationId: Id): Promise<QuotedLine[]> =>
  (await readSavedLines(quotationId)).lines

/**
 * Returns the approved lines. If none is ticked, the quotation may have had no approvers, so all of them
 * count.
 */
export function approvedLines<Line extends PricedLine>(lines: readonly Line[]): Line[] {
  const ticked = lines.filter(({ approval_flag }) => isOn(approval_flag))
  return ticked.length ? ticked : [...lines]
}

/**
 * Loads the lines for a new contract, without older versions, removed lines and those that were not approved.
 * The response itself does not show which ones these are.
 */
export async function readContractLines(quotationId: Id): Promise<PricedLine[]> {
  const [answer, { lines, removed }] = await Promise.all([
    $tenant.get(path`get_mr_itemsForcontract/${quotationId}`),
    readSavedLines(quotationId),
  ])
  const approved = new Set(approvedLines(lines))
  const refused = lines.filter((line) => !approved.has(line))
  const left = [...removed, ...lines.flatMap((line) => line.outdated), ...refused.map(({ mqi_id }) => mqi_id)]
  return listOf<PricedLine>(answer).filter(({ id }) => !left.some((one) => sameId(one, id)))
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
