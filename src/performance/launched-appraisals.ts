import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'

/**
 * Lists the launched appraisals. While there are any, assignments cannot be deleted, and the dates of
 * weightages cannot be changed.
 */
export const useLaunchedAppraisals = () =>
  useRecordList<{ year: string }>('launchedAppsforAppraisal', {
    params: { entity_id: session.text('ENTITY_ID'), employee_id: session.text('LOGGED_EMP_ID') },
  })
