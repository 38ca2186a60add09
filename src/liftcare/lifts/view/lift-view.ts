import { $api } from '@/frame/requests/http'
import type { Id } from '@/kit/values/ids'
import type { RejectedRecord } from '../../approvals/refusal'
import { amcStatus } from '../amc-status'
import type { Lift } from '../record/lift'

/** An answer of the lift's job history: what was chosen is written out. */
interface Answer {
  id: Id
  name: string
  field_type: string | null
  value_text: string | null
  value_des: string | null
  attribute_lookup_group_id: Id | null
}

interface Contract {
  contract_no: string
  payment_start_date: string | null
  payment_end_date: string | null
  status: string | null
}

interface ApprovalRow {
  id: number
  name: string | null
  level: string | null
  approved_status: string
  approved_on: string | null
}

export interface LiftView extends Omit<Lift, 'route_no' | 'spare_set' | 'job_history_set'>, RejectedRecord {
  /** The name of the route. */
  route_no: string | null
  lift_type_name?: string | null
  policy_name?: string | null
  spare_set: { spare_group_id: Id; policy_id?: Id | null; spare_name?: string | null }[]
  job_history_set: Answer[]
  approval_list: ApprovalRow[]
}

export const answerText = ({ field_type, value_des, value_text }: Answer) =>
  field_type === 'List' ? value_des : value_text

/** How a contract stands: an approved one by its last day. */
export const contractStatus = ({ status, payment_end_date }: Contract, day?: string) =>
  status === 'Contract Approved' ? amcStatus('Live', payment_end_date, day) : status

/** A lift with everything around it; nothing when there is none. */
export async function readLiftView(lift_id: Id) {
  const { data } = await $api.get<{ data: LiftView[]; contract_dataset?: Contract[] }>('/getLiftViewData', {
    params: { lift_id },
  })
  const contracts = (data.contract_dataset ?? []).map((contract) => ({
    ...contract,
    current_status: contractStatus(contract),
  }))
  const lift = data.data[0]
  if (!lift) return { lift, contracts }
  const { spare_set, job_history_set, approval_list } = lift
  return {
    lift: {
      ...lift,
      spare_set: spare_set ?? [],
      job_history_set: job_history_set ?? [],
      // Several people may approve on one level.
      approval_list: (approval_list ?? []).map((row, id) => ({ ...row, id })),
    },
    contracts,
  }
}

export type ViewedContract = Awaited<ReturnType<typeof readLiftView>>['contracts'][number]
