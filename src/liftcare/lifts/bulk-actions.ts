import { shownDate } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { renewableFrom } from './amc-status'

export type BulkAction = 'Create Quotation' | 'Create Contract' | 'Renew Contract' | 'Merge Contract'

/** The fields of a listed lift that decide what can be done with it. */
export interface ListedLift {
  id: Id
  customer_id: Id
  /** Includes the state of the maintenance contract, such as "DFR" or "Expiry". */
  lift_status: string
  /** "-" for a lift without a contract. */
  contract_no: string
  lift_code?: string
  amc_end_date?: string | null
}

const CHANGING = 'Change Customer'
/** The statuses of lifts that can get a quotation or a contract. */
export const WITHOUT_CONTRACT = ['Approved', 'Just Created', 'Cancelled', 'LSD', 'MOD']

interface Rule {
  /** The action accepts lifts with these statuses. */
  statuses: readonly string[]
  /** The message if a lift has a different status. */
  refusal: string
  /** Whether all lifts of a contract have to be selected together. */
  whole?: true
  /** The name of the route that continues with the selected lifts, and its query. */
  page: string
  query(ids: string, customers: string): Record<string, string>
}

export const bulkActions: Record<BulkAction, Rule> = {
  'Create Quotation': {
    statuses: WITHOUT_CONTRACT,
    refusal: 'Some Lifts have already Quotation or Contract',
    page: 'quotation_create',
    query: (lift_id, customer_Id) => ({ customer_Id, lift_id }),
  },
  'Create Contract': {
    statuses: WITHOUT_CONTRACT,
    refusal: 'Some Lifts have already Quotation or Contract',
    page: 'contract_create',
    query: (lift_id, customer_Id) => ({ customer_Id, lift_id }),
  },
  'Renew Contract': {
    statuses: ['Expiry', 'DFR'],
    refusal: 'Some Lifts Not applicable to Renew',
    whole: true,
    page: 'lift_renewal_quotation',
    query: (lift_ids) => ({ lift_ids }),
  },
  'Merge Contract': {
    statuses: ['Expiry', 'DFR', 'Live', 'ANR', CHANGING],
    refusal: 'Some Lifts Not applicable to Merge',
    whole: true,
    page: 'lift_merger_quotation',
    query: (lift_ids, customer_ids) => ({ lift_ids, customer_ids }),
  },
}

/**
 * Whether a lift can be selected together with the others. All must have the same customer, except those that
 * are changing it.
 */
export function mayChoose(
  lift: ListedLift,
  selected: readonly ListedLift[],
  lift_model: BulkAction | null,
): boolean {
  if (!lift_model) return false
  const anchors = selected.filter(({ lift_status }) => lift_status !== CHANGING)
  return (
    anchors.length === 0 ||
    lift.lift_status === CHANGING ||
    anchors.some(({ customer_id }) => sameId(customer_id, lift.customer_id))
  )
}

/** Returns what the user can do about lifts whose status does not fit the action, if anything. */
function adviceFor(rule: Rule, selected: readonly ListedLift[]): string {
  if (rule === bulkActions['Renew Contract']) {
    const live = selected.find(({ lift_status }) => lift_status === 'Live')
    const day = renewableFrom(live?.amc_end_date)
    return day ? `. ${live!.lift_code} can be renewed from ${shownDate(day)}.` : ''
  }
  if (rule !== bulkActions['Merge Contract']) return ''
  const codes = selected.flatMap(({ lift_code, lift_status }) =>
    lift_code && WITHOUT_CONTRACT.includes(lift_status) ? lift_code : [],
  )
  return codes.length ? `. Choose "Create Contract" for ${codes.join(', ')} first.` : ''
}

/**
 * Returns why the action cannot be used for the selected lifts, or an empty string. Only the loaded `rows`
 * show which other lifts their contracts have.
 */
function faultOf(rule: Rule, selected: readonly ListedLift[], rows: readonly ListedLift[]): string {
  if (!selected.every(({ lift_status }) => rule.statuses.includes(lift_status)))
    return rule.refusal + adviceFor(rule, selected)
  if (!rule.whole) return ''
  const isMerger = rule === bulkActions['Merge Contract']
  if (isMerger && new Set(selected.map(({ contract_no }) => contract_no)).size < 2)
    return 'Please select lifts for more than one Contract'

  const ids = new Set(selected.map(({ id }) => String(id)))
  const contracts = new Set(
    selected.filter(({ lift_status }) => lift_status !== CHANGING).map(({ contract_no }) => contract_no),
  )
  const isWhole = rows.every(({ id, contract_no }) => !contracts.has(contract_no) || ids.has(String(id)))
  return isWhole ? '' : 'Please select all lifts based on Contract'
}

/** Returns whether the action can be used for the selected lifts, with a message if not. */
export function checkCondition(
  lift_model: BulkAction | null,
  selected: readonly ListedLift[],
  rows: readonly ListedLift[],
): { condition_flag: boolean; alert_message: string } {
  if (selected.length === 0) return { condition_flag: false, alert_message: 'Please select lifts' }
  if (!lift_model) return { condition_flag: false, alert_message: '' }
  const alert_message = faultOf(bulkActions[lift_model], selected, rows)
  return { condition_flag: !alert_message, alert_message }
}

/** Returns the route that continues with the selected lifts. */
export function handOver(lift_model: BulkAction, selected: readonly ListedLift[]) {
  const { page, query } = bulkActions[lift_model]
  const joined = (ids: Id[]) => [...new Set(ids.map(String))].join(',')
  return {
    name: page,
    query: query(
      joined(selected.map(({ id }) => id)),
      joined(selected.map(({ customer_id }) => customer_id)),
    ),
  }
}
