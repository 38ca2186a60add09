// Exports what screens with approvals need.

export { sendPushNotification } from '@/frame/push/send-push'
export { parsePickerDate } from '@/kit/values/dates'
export { arraysDeepEqual } from '@/kit/values/equal'
export { approvalOpener, insertApprovalDataset } from './ask-approvers'
export { approvalOf } from './decide'
export { readApprovalLevels } from './levels'
export { readApprovalRows } from './read-rows'
export { updateRecordStatus } from './record-status'
export { actingUser } from './rows'
