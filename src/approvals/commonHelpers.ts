/** What screens with approvals share. */

export { parsePickerDate } from '@/kit/values/dates'
export { arraysDeepEqual } from '@/kit/values/equal'
export { sendPushNotification } from '@/frame/push/send-push'
export * from './requests'
