import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import type { Month } from './appraisal-year'

/** The months of the appraisal year; there are twelve as soon as the year has been set up. */
export const useMonths = () =>
  useRecordList<Month>(
    path`get_usp_appraisal_mstr_creation_mstr_finyr?entity_id=${session.text('ENTITY_ID')}`,
  )
