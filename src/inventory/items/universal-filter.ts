import { session } from '@/frame/session/session'
import type { Id } from '@/kit/values/ids'

const NOTHING = '~~nodata~~'

const LISTS = [
  'division_ids',
  'section_id',
  'item_category_id',
  'item_type_id',
  'item_classification_id',
  'item_code_id',
  'item_names_id',
  'bar_code',
  'item_selling_uom_id',
] as const

/** Filters for items. Dates have the format "YYYY-MM-DD". */
export interface ItemFilter extends Partial<Record<(typeof LISTS)[number], readonly Id[]>> {
  page?: number
  pageSize?: number
  start_Date?: string | null
  end_Date?: string | null
  search_Text_value?: string | null
  approved_status?: readonly string[]
}

/**
 * Returns the request for a list of active items, by default only approved ones. Other filters that are not
 * set are sent as "~~nodata~~".
 */
export const universalFilter = ({ page = 1, pageSize = 10, ...filter }: ItemFilter = {}) => ({
  active: true,
  page,
  pageSize,
  start_Date: filter.start_Date || NOTHING,
  end_Date: filter.end_Date || NOTHING,
  ...(Object.fromEntries(
    LISTS.map((list) => [list, filter[list]?.length ? filter[list] : NOTHING]),
  ) as Record<(typeof LISTS)[number], readonly Id[] | string>),
  search_Text_value: filter.search_Text_value || NOTHING,
  approved_status: filter.approved_status ?? ['Approved'],
  logged_user_id: session.text('USER_ID'),
  to_approve: 'false',
})
