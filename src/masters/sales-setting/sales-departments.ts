import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'

/** Loads the sales departments of the current entity. */
export const useSalesDepartments = () =>
  useRecordList(path`get_sales_department?entity_id=${session.text('ENTITY_ID')}`)
