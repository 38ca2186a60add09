/*
 * Turns the server's lift summaries into the entries that a schedule is planned in. Summaries and
 * policy visits are loaded side by side, then joined lift by lift without further requests. A
 * caller that is already loading the summaries can pass its promise, which replaces the default
 * request.
 */
import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import type { LiftEntry, Typed } from '../../schedules/lift-entry'
import { blankPeriod } from '../../schedules/periods'
import { readPolicyVisits } from '../../schedules/stored'
import { visitsOfPolicy, type LiftPolicy } from '../../schedules/visits'

export interface LiftSummary {
  id: number
  lift_code: string | null
  route_no: string | null
  building_name: string | null
  block_name: string | null
  lift_make_name?: string | null
  policy_name: string | null
  sales_tcv: Typed
  policy_id?: number | null
  tkt_catg_id?: number | null
  drive_type_id?: number | null
  highway_landing_type_id?: number | null
  status?: string | null
}

/** Returns a lift with the visits of its policy and one blank period, which may have a start date. */
export function unplannedLift(
  lift: LiftSummary,
  policies: readonly LiftPolicy[],
  start: string | null = null,
): LiftEntry {
  // The `'-'` for a missing policy is also what the visits are looked up with, not just what is
  // shown.
  const [lift_id, policy_name] = [lift.id, lift.policy_name || '-']
  // `||` turns an empty text into a dash as well as null. `sales_tcv` uses `??`, so an amount of 0
  // stays 0.
  return {
    lift_id,
    policy_name,
    lift_code: lift.lift_code || '-',
    route_no: lift.route_no || '-',
    building_name: lift.building_name || '-',
    block: lift.block_name || '-',
    lift_make: lift.lift_make_name || '-',
    sales_tcv: lift.sales_tcv ?? '-',
    amc_dataset: [blankPeriod(start)],
    visit_schedule: visitsOfPolicy({ lift_id, policy_name }, policies),
    payment_table_dataset: [],
    total_start_date: null,
    total_end_date: null,
  }
}

export const readLiftSummaries = async (lift_ids: readonly number[]) =>
  listOf<LiftSummary>(await $api.get('/get_multiple_lift/', { params: { lift_ids } }))

/** Loads lifts for a new quotation or contract, still without a schedule. */
export async function readQuotedLifts(
  lift_ids: readonly number[],
  summaries = readLiftSummaries(lift_ids),
): Promise<LiftEntry[]> {
  // Both requests are under way before this waits, and if either fails, no lifts are returned.
  const [lifts, policies] = await Promise.all([summaries, readPolicyVisits(lift_ids)])
  return lifts.map((lift) => unplannedLift(lift, policies))
}
