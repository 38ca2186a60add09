import { amcStatus } from './amc-status'
import type { LiftRow } from './lift-row'

/** An approved lift as the server sends it. */
export interface StoredApprovedLift extends LiftRow {
  customer_id: number
  branch_name?: string | null
  route_no?: string | null
  building_name?: string | null
  policy_name?: string | null
  cust_handover_date?: string | null
  quotation_count?: number | null
  contract_count?: number | null
  amc_start_date?: string | null
  amc_end_date?: string | null
  outstanding_till_date?: number | string | null
  contract_no?: string | null
}

export type ApprovedLift = ReturnType<typeof approvedLift>

/** Returns a row for the list. Its status shows the state of the maintenance contract on the given day. */
export const approvedLift = (lift: StoredApprovedLift, day?: string) => ({
  ...lift,
  branch: lift.branch_name,
  route: lift.route_no,
  building: lift.building_name,
  ch_date: lift.cust_handover_date,
  policy: lift.policy_name,
  quotation_count: lift.quotation_count ?? 0,
  contract_count: lift.contract_count ?? 0,
  lift_status: amcStatus(lift.status, lift.amc_end_date, day),
  amc_start_date: lift.amc_start_date || '-',
  amc_end_date: lift.amc_end_date || '-',
  outstanding_till_date: lift.outstanding_till_date ?? '-',
  contract_no: lift.contract_no || '-',
})
