import type { Column } from '@/kit/lists/record-rows'
import { statusColours } from '@/kit/lists/status-colours'
import { dayjs, readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { to_shows_status_text_only } from './need'
import { spokenMoment } from '../spoken-moment'

/** An item in the lists. */
export interface ListedItem {
  id: Id
  item_code: string | null
  name: string
  division_name: string | null
  section_name: string | null
  item_category_name: string | null
  item_type_name: string | null
  item_classification_name: string | null
  vendor_bar_code: string | null
  item_selling_uom_name: string | string[] | null
  created_date: string | null
  created_at: string | null
  created_by: Id | null
  created_by_name: string | null
  approved_status: string | null
  /** How each of the item's approvers has decided. */
  authorization_status_arr?: string[] | null
  image_url?: string | null
}

const serial = { text: 'S.No', value: 'sno' }
const actions = { text: 'Action', value: 'actions' }
const code = { text: 'Item Code', value: 'item_code' }
const name = { text: 'Item Name', value: 'name', lead: true }
const category = { text: 'Item Category', value: 'item_category_name' }
const barCode = { text: 'Bar Code', value: 'vendor_bar_code' }
const unit = {
  text: 'UOM - Selling',
  value: 'item_selling_uom_name',
  format: (names: unknown) => [names ?? []].flat().join(','),
}
const moment = (pattern: string) => ({
  text: 'Created At',
  value: 'created_date',
  format: (stored: unknown) => readTimeStamp(stored)?.format(pattern) ?? '',
})
const created = moment('DD-MM-YYYY : HH:mm:ss')
const reason = { text: 'Reason For Inactivatione', value: 'reason_for_inactivation' }

export const activeColumns: Column<ListedItem>[] = [
  serial,
  actions,
  code,
  name,
  category,
  barCode,
  unit,
  created,
]
export const inactiveColumns: Column<ListedItem>[] = [
  serial,
  actions,
  code,
  name,
  category,
  barCode,
  created,
  reason,
]
/** Columns of the exported workbook, which leaves out the item code. */
export const sheetColumns: Column<ListedItem>[] = [
  name,
  category,
  barCode,
  unit,
  moment('DD-MM-YYYY / HH:mm:ss'),
]

/** The colour of the approvers' marks for the same state. */
const YELLOW = { background: '#fff5bd', color: '#6b5600' }

/** Columns for items that are not approved. */
export const statusColumns: Column<ListedItem>[] = [
  serial,
  code,
  name,
  { text: 'Division', value: 'division_name' },
  { text: 'Section', value: 'section_name' },
  category,
  { text: 'Item Type', value: 'item_type_name' },
  { text: 'Item Classification', value: 'item_classification_name' },
  unit,
  { ...created, format: spokenMoment },
  { text: 'Created By', value: 'created_by_name' },
  {
    text: 'Status',
    value: 'approved_status',
    stays: true,
    chip: (text) => (text === 'Reopened' ? YELLOW : statusColours(text)),
    format: (status) => to_shows_status_text_only(status as string | null),
  },
]
/** The status column stays in view beside the buttons, so they need a fixed width. */
export const statusActions = { ...actions, align: 'end', width: 96 } as const

const COLOURS = new Map([
  ['Approved', '#4CAF50'],
  ['Reopen', '#FFEB3B'],
  ['Hold', '#FF9800'],
  ['Reject', 'error'],
])

/** Returns the colour of a decision, or undefined if it has none. */
export const statusColour = (status: string): string | undefined => COLOURS.get(status)

const RECENT_DAYS = 7

/** Whether an item was added within the last seven days. */
export function isRecent(created_at: string | null, today: string): boolean {
  const added = readTimeStamp(created_at)
  return Boolean(added && today <= dayjs(added).add(RECENT_DAYS, 'day').format(STORED_DATE))
}
