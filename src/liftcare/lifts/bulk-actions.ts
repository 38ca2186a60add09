import { sameId, type Id } from '@/kit/values/ids'

export type BulkAction = 'Create Quotation' | 'Create Contract' | 'Renew Contract' | 'Merge Contract'

/** What the rules know of a lift in the list. */
export interface ListedLift {
  id: Id
  customer_id: Id
  /** With what has become of its maintenance contract: "DFR", "Expiry" … */
  lift_status: string
  /** "-" for a lift without one. */
  contract_no: string
}

const CHANGING = 'Change Customer'
const WITHOUT_CONTRACT = ['Approved', 'Just Created', 'Cancelled', 'LSD', 'MOD']

interface Rule {
  /** The lifts that it takes. */
  statuses: readonly string[]
  /** Said about any other. */
  refusal: string
  /** It takes contracts with all their lifts. */
  whole?: true
  /** Where the chosen lifts go: a route, and what it is told of them. */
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

/** Whether a lift can be ticked beside those already chosen: they belong to one customer, or are changing theirs. */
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

/** Why the action cannot take the chosen lifts; nothing when it can. Of their contracts it knows the loaded rows. */
function faultOf(rule: Rule, selected: readonly ListedLift[], rows: readonly ListedLift[]): string {
  if (!selected.every(({ lift_status }) => rule.statuses.includes(lift_status))) return rule.refusal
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

/** Whether the action can take the chosen lifts, and what is said when it cannot. */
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

/** The page that goes on with the chosen lifts. */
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
