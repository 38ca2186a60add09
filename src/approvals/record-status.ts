import { $api } from '@/frame/requests/http'
import {
  approvalKinds,
  materialRequestStages,
  type MaterialRequestStage,
  type TransactionType,
} from './kinds'

/** Has the back end bring a record's status in line with its approval rows. */
export async function updateRecordStatus(
  type: TransactionType,
  recordId: number,
  stage?: MaterialRequestStage,
): Promise<void> {
  const { status, parameter = 'id' } = stage ? materialRequestStages[stage] : approvalKinds[type]
  if (status) await $api.get(status, { params: { [parameter]: recordId } })
}
