import { $api } from '@/frame/requests/http'
import { latestOf } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import type { RejectedRecord } from '../../approvals/refusal'
import { amcStatus } from '../amc-status'
import type { Lift } from '../record/lift'

/** An answer in the job history of a lift. For a list, it contains the text of the chosen option. */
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
  /** The user who has decided. Some servers leave it out. */
  approved_by?: Id | null
}

export interface LiftView extends Omit<Lift, 'spare_set' | 'job_history_set'>, RejectedRecord {
  lift_type_name?: string | null
  policy_name?: string | null
  spare_set: { spare_group_id: Id; policy_id?: Id | null; spare_name?: string | null }[]
  job_history_set: Answer[]
  approval_list: ApprovalRow[]
}

export const answerText = ({ field_type, value_des, value_text }: Answer) =>
  field_type === 'List' ? value_des : value_text

/** Returns the status of a contract. For an approved one, it depends on the end date. */
export const contractStatus = ({ status, payment_end_date }: Contract, day?: string) =>
  status === 'Contract Approved' ? amcStatus('Live', payment_end_date, day) : status

/** Returns the status of a lift, which for a live one depends on its latest approved contract. */
export const currentStatus = ({ status }: Pick<LiftView, 'status'>, contracts: readonly Contract[]) =>
  amcStatus(
    status,
    latestOf(
      ...contracts.flatMap((contract) =>
        contract.status === 'Contract Approved' ? contract.payment_end_date : [],
      ),
    ),
  )

/** Loads a lift with its contracts. `lift` is undefined if there is none. */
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
      // Several approvers can be on the same level, so each row needs its own id.
      approval_list: (approval_list ?? []).map((row, id) => ({ ...row, id })),
    },
    contracts,
  }
}

export type ViewedContract = Awaited<ReturnType<typeof readLiftView>>['contracts'][number]
