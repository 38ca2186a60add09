/*
 * Defines the outstanding report as a list with its own request instead of one of the shared
 * landing addresses. The columns serve both the table and the workbook, which puts a serial number
 * first and replaces a few headings. The filters all get the same `none` value in one final step,
 * so a filter added to the array gets it too. Whatever the user has chosen reaches `ask` as
 * `words` and is posted together with the page range.
 */
import { $api } from '@/frame/requests/http'
import type { ListAnswer } from '@/kit/lists/listed-rows'
import type { Column } from '@/kit/lists/record-rows'
import { amountIfAny } from '@/kit/values/amounts'
import { shownDate } from '@/kit/values/dates'
import { lookupFilter, type ScopedList } from '../lists/scoped-list'

const NO_CHOICE = 'no_data'

/**
 * Gives amounts the same alignment and format, and can be spread where a column needs a width or
 * `stays` as well.
 */
const amount = (text: string, value: string): Column<object> => ({
  text,
  value,
  align: 'end',
  format: amountIfAny,
})
/**
 * `SHEET_TEXTS` finds its headings by `value`. If the value of `cust_code` or `contact_person`
 * changes, the workbook falls back to the heading given here, without an error.
 */
const columns: Column<object>[] = [
  { text: 'Branch', value: 'branch' },
  { text: 'Route No', value: 'routeno' },
  { text: 'Location', value: 'location' },
  { text: 'Customer Name', value: 'customername' },
  { text: 'Building Name', value: 'buildingname' },
  { text: 'Type of Client', value: 'client_type' },
  { text: 'Contract Number', value: 'contract_no', lead: true },
  { text: 'Customer Code', value: 'cust_code' },
  { text: 'Contact Person', value: 'contact_person' },
  { text: 'Contact Number', value: 'contact_no', contact: 'phone' },
  { text: 'No of Lifts', value: 'no_of_lifts', align: 'end' },
  { text: 'Policy', value: 'policytype' },
  { text: 'Period From', value: 'payment_start_date', format: shownDate },
  { text: 'Period To', value: 'payment_end_date', format: shownDate },
  { text: 'Pay Term', value: 'pay_term' },
  amount('Current Basic Amt', 'current_basic_value'),
  amount('Tax', 'tax_amount'),
  { ...amount('Total', 'total_amount'), stays: true },
  amount('Total Collected', 'total_collected'),
  { ...amount('Balance Amount', 'balance_amt'), width: 110, stays: true },
  amount('Advance', 'negative_outstanding'),
  amount('Excess', 'excess_amt'),
  { text: 'Status', value: 'status', chip: true },
]

/** Headings that differ in the workbook. */
const SHEET_TEXTS: Record<string, string> = { cust_code: 'Customer code', contact_person: 'Contract person' }

/** The report of what is billed, collected and still due for each contract. */
export const outstandingReport: ScopedList<object> = {
  name: 'Outstanding',
  columns,
  keeps: 'outstandingReportHeader',
  text: 'text_search_query',
  sheetName: 'Users',
  sheet: [
    { text: 'S.No', value: 'sno' },
    ...columns.map((column) => ({ ...column, text: SHEET_TEXTS[column.value] ?? column.text })),
  ],
  filters: [
    lookupFilter(['branch', 'Branch Name', 'branch_id'], 'branch_dataset', 'branch', 'name'),
    lookupFilter(['routeno', 'Route Name', 'route_id'], 'route_mstr_Dataset', 'route_mstr', 'routeno'),
    lookupFilter(
      ['location', 'Location', 'location_id'],
      'location_mstr_Dataset',
      'location_mstr',
      'location',
    ),
    lookupFilter(
      ['customername', 'Customer Name', 'customer_id'],
      'customer_dataset',
      'customer_dtl',
      'customername',
    ),
    lookupFilter(
      ['buildingname', 'Building Name', 'building_id'],
      'building_dataset',
      'building',
      'buildingname',
    ),
    lookupFilter(
      ['client_type', 'Client Type', 'client_type_id'],
      'client_type_dataset',
      'client_type_mstr',
      'clitype',
    ),
    lookupFilter(
      ['contract_no', 'Contract No', 'contract_no_id'],
      'contract_no_dataset',
      'contract_details',
      'contract_no',
    ),
  ].map((filter) => ({ ...filter, none: NO_CHOICE })),
  // The report covers all branches, no matter who opens it.
  scope: async () => ({}),
  // The third page of 20 rows sends `pageSize: 20` and `is_off_set: true`. When the whole list is
  // wanted, `is_off_set` is false, though page and size still go along.
  ask: async ({ page, size, whole, words }) => {
    const range = { page, pageSize: size, is_total: true, is_off_set: !whole }
    // The range is spread last, so it wins over a search word of the same name. `savesNothing`
    // marks this POST as a request that only loads.
    const { data } = await $api.post('outstanding_reports', { ...words, ...range }, { savesNothing: true })
    return { data } as ListAnswer<object>
  },
}
