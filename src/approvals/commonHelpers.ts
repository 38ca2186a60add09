// The shared functions of approvals under one name. The screens here import the modules themselves.

export { sendPushNotification } from '@/frame/push/send-push'
export { parsePickerDate } from '@/kit/values/dates'
export { arraysDeepEqual } from '@/kit/values/equal'
export { approvalOpener, insertApprovalDataset } from './ask-approvers'
export { approvalOf } from './decide'
export { readApprovalLevels } from './levels'
export { readApprovalRows } from './read-rows'
export { updateRecordStatus } from './record-status'
export { actingUser } from './rows'
