import { $api } from '@/frame/http'
import { listOf } from '@/kit/requests/list-of'
import { sameId } from '@/kit/values/ids'
import type { LiftEntry, Typed } from '../../schedules/lift-entry'
import { blankPeriod } from '../../schedules/periods'
import { visitsOfPolicy, type PolicyVisit } from '../../schedules/visits'

interface LiftSummary {
  id: number
  lift_code: string | null
  route_no: string | null
  building_name: string | null
  block_name: string | null
  lift_make_name: string | null
  policy_name: string | null
  sales_tcv: Typed
}

/** The visits that the policies of some lifts promise. */
export const readPolicyVisits = async (lift_ids: readonly number[]) =>
  listOf<{ id: number; visit_schedule: PolicyVisit[] }>(
    await $api.get('getVisitSchedule/ByLift', { params: { lift_ids } }),
  )

/** Lifts that nobody has planned anything for yet. */
export async function readQuotedLifts(lift_ids: readonly number[]): Promise<LiftEntry[]> {
  const [answer, policies] = await Promise.all([
    $api.get('/get_multiple_lift/', { params: { lift_ids } }),
    readPolicyVisits(lift_ids),
  ])
  return listOf<LiftSummary>(answer).map((lift) => {
    const [lift_id, policy_name] = [lift.id, lift.policy_name || '-']
    const policy = policies.find(({ id }) => sameId(id, lift_id))?.visit_schedule ?? []
    return {
      ...{ lift_id, policy_name },
      lift_code: lift.lift_code || '-',
      route_no: lift.route_no || '-',
      building_name: lift.building_name || '-',
      block: lift.block_name || '-',
      lift_make: lift.lift_make_name || '-',
      sales_tcv: lift.sales_tcv ?? '-',
      amc_dataset: [blankPeriod()],
      visit_schedule: visitsOfPolicy({ lift_id, policy_name }, policy),
      payment_table_dataset: [],
      ...{ total_start_date: null, total_end_date: null },
    }
  })
}
