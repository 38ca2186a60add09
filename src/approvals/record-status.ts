import { $api } from '@/frame/requests/http'
import {
  approvalKinds,
  materialRequestStages,
  type MaterialRequestStage,
  type TransactionType,
} from './kinds'

/** Makes the server update the status of a record from its approval rows. */
export async function updateRecordStatus(
  type: TransactionType,
  recordId: number,
  stage?: MaterialRequestStage,
): Promise<void> {
  const { status, parameter = 'id' } = stage ? materialRequestStages[stage] : approvalKinds[type]
  if (status) await $api.get(status, { params: { [parameter]: recordId } })
}
