import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'

/** The appraisals that are open; while there are some, nobody moves the dates that they rest on. */
export const useLaunchedAppraisals = () =>
  useRecordList<{ year: string }>('launchedAppsforAppraisal', {
    params: { entity_id: session.text('ENTITY_ID'), employee_id: session.text('LOGGED_EMP_ID') },
  })
