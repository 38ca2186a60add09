import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import { toMonth, type Month } from './appraisal-year'

/** Lists the months of the appraisal year. There are twelve, or fewer if the year is not set up yet. */
export const useMonths = () =>
  useRecordList<Month>(
    path`get_usp_appraisal_mstr_creation_mstr_finyr?entity_id=${session.text('ENTITY_ID')}`,
    { toRow: toMonth },
  )
