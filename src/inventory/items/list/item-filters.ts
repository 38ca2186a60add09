/*
 * Describes the filters above the item list and loads the options they offer. `PICKERS` is the
 * single source for both: `itemFilters` turns its entries into list filters without `offers`, and
 * `useItemOffers` uses `offers` to find the options. The period filter is added separately, since
 * it has no options.
 */
import { $api } from '@/frame/requests/http'
import { useLookups } from '@/frame/requests/lookups'
import { useRecordList } from '@/frame/requests/record-list'
import type { PickEntries } from '@/kit/fields/pick-entries'
import type { ListFilter } from '@/kit/lists/filtered-list'
import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'

/** A filter with options. `offers` names the list from which they come. */
type Picker = Omit<ListFilter, 'none' | 'selectsAll'> & { offers: string }

/**
 * Each `offers` must be a key of `all` in `useItemOffers`. A misspelt one gives an empty picker,
 * not an error.
 */
const PICKERS: Picker[] = [
  {
    key: 'division_ids',
    label: 'Division',
    itemTitle: 'group_name',
    findsInside: true,
    offers: 'division_dataset',
  },
  { key: 'section_id', label: 'Section', itemTitle: 'spare_parts_name', offers: 'section_dataset' },
  {
    key: 'item_category_id',
    label: 'Item Category',
    column: 'item_category_name',
    offers: 'item_category_dataset',
  },
  { key: 'item_type_id', label: 'Item Type', offers: 'item_type_dataset' },
  { key: 'item_classification_id', label: 'item Class', offers: 'item_classification_dataset' },
  { key: 'item_code_id', label: 'Item Code', column: 'item_code', offers: 'codes' },
  { key: 'item_names_id', label: 'Item Name', column: 'name', offers: 'item_dataset' },
  {
    key: 'bar_code',
    label: 'Bar Code',
    column: 'vendor_bar_code',
    itemTitle: 'bar_code',
    itemValue: 'bar_code',
    offers: 'barCodes',
  },
  { key: 'item_selling_uom_id', label: 'Uom', column: 'item_selling_uom_name', offers: 'uom_dataset' },
]

/** The filters of the items. `none` is empty, because `universalFilter` replaces empty values. */
export const itemFilters: ListFilter[] = [
  ...PICKERS.map(({ offers: _, ...filter }) => ({ ...filter, none: '', selectsAll: true })),
  {
    key: 'created',
    label: 'Created At',
    column: 'created_date',
    none: '',
    period: true,
    ends: ['From Date', 'To Date'],
  },
]

/**
 * Describes a lookup with id, name and code, for tables whose name column may be called
 * differently.
 */
const coded = (table: string, name = 'name') => ({ table, columns: ['id', name, 'code'] })

/** Loads the options of the filters. Returns a function that finds them by the key of a filter. */
export function useItemOffers() {
  // Only approved items are loaded, which also limits the bar codes derived from them.
  const { lists, read } = useLookups({
    division_dataset: coded('spare_group_master', 'group_name'),
    section_dataset: coded('spare_parts_master', 'spare_parts_name'),
    item_category_dataset: coded('item_category'),
    item_dataset: {
      table: 'item',
      columns: ['id', 'name', 'bar_code'],
      where: { approved_status: 'Approved' },
    },
    item_type_dataset: coded('item_type'),
    item_classification_dataset: coded('item_classification'),
    uom_dataset: { table: 'uom', columns: ['id', 'name'] },
  })
  // Starts loading without waiting, so the function below is available at once and its lists fill
  // later.
  void read()
  const items = lists.item_dataset as ListedRows<{ bar_code: string | null }>
  const all: Record<string, PickEntries['items']> = {
    ...lists,
    barCodes: derivedList(() => items.rows.filter(({ bar_code }) => bar_code), items),
    codes: useRecordList('item_common_item_codes?active=true', { client: $api }),
  }
  // A key without a picker, such as "created", gets an empty list.
  return (key: string) => all[PICKERS.find((picker) => picker.key === key)?.offers ?? ''] ?? []
}
