/*
 * Defines the charts of employees and their routes as `ScopedList` objects. Each exported function
 * passes an address, columns and row handling to `chart`, which adds the request and the filters.
 * When a list is asked for, the whole response is loaded, reshaped by `toRows` and then counted.
 * `columnsOf` turns a string of field names into columns, both for the screen and for the exported
 * workbook.
 */
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { NotListedError } from '@/kit/lists/not-listed'
import type { Column } from '@/kit/lists/record-rows'
import { rowsOrNone } from '@/kit/requests/list-of'
import { isNotFound } from '@/kit/requests/rejections'
import type { ScopedFilter, ScopedList } from '../../lists/scoped-list'
import {
  countEmployees,
  distinctValues,
  joinNumbers,
  joinWithPrefixes,
  onePerEmployee,
  type ChartRow,
} from './chart-rows'

/**
 * The default titles by field name. A field used in `columnsOf` needs a title here or in the
 * `titles` passed along: the lookup ends in `!`, so the type check does not report a missing one.
 */
const TITLES: Record<string, string> = {
  branch: 'Branch',
  area: 'Area',
  route: 'Route',
  routeno: 'Route No',
  alloted_area: 'Alloted Area',
  official_no: 'Official No',
  employee_id: 'Employe id',
  employee_name: 'Employe Name',
  alloted_date: 'Alloted Date',
  two_wheeler: 'Two Wheeler',
  designation: 'Designation',
  doj: 'DOJ',
  personal_no: 'Personal No',
  residential_area: 'Residential Area',
  qualification: 'Qualification',
  m_routeno: 'Sup Code No',
  s_name: 'Sup Name',
  s_official_mobile: 'Sup Official No',
  total_lift: 'Total Lift',
  total_cus: 'Total Cus',
  total_live: 'Live Lift',
  no_of_opening: 'Lift Openings',
  total_lsd: 'LSD',
  mod: 'MOD',
  cancelled: 'Cancelled',
  private: 'Private',
  gov: 'Gov',
  week_off: 'Week OFF',
  safety_shoe_size: 'Safety Shoe Size',
}

/** Column titles that are different in exported workbooks. */
const SHEET_TITLES = {
  contact_no: 'Official No',
  official_no_x: 'Official No',
  s_official_mobile_x: 'Sup Official No',
  total_lift: 'Total_lift',
  total_cus: 'Total_cus',
  total_live: 'Total live',
  no_of_opening: 'No of Opening',
  week_off: 'Week off',
  safety_shoe_size: 'Safety_shoe_size',
}

/** Column titles that are different in the commercial chart. */
const COMMERCIAL_TITLES = { routeno: 'CRE CODE NO', employee_name: 'CRE Name' }

/**
 * Fields aligned to the right as numbers.
 */
const FIGURES = new Set(
  'total_lift total_cus total_live no_of_opening total_lsd mod cancelled private gov'.split(' '),
)
/**
 * Fields that hold arrays of phone numbers and are joined only for display. The workbook fields
 * `contact_no`, `official_no_x` and `s_official_mobile_x` are not listed, because `toRows` has
 * already made them text.
 */
const PHONES = new Set(['official_no', 's_official_mobile'])

/**
 * Splits at any white space, so a list of fields may run over several lines, but a space at its
 * start or end would add a column without a name. Titles passed in win over `TITLES`: with
 * `COMMERCIAL_TITLES`, `routeno` is headed "CRE CODE NO" instead of "Route No".
 */
const columnsOf = (fields: string, titles: Record<string, string> = {}): Column<ChartRow>[] =>
  fields
    .split(/\s+/)
    .map((value) => ({
      text: titles[value] ?? TITLES[value]!,
      value,
      sortable: false,
      lead: value === 'employee_name',
      ...(FIGURES.has(value) && { align: 'end' }),
      ...(PHONES.has(value) && { format: (numbers) => joinNumbers(numbers as ChartRow['official_no']) }),
    }))

/**
 * The filters a chart can have. It gets those whose field is among its columns on screen, whatever
 * its workbook holds: the commercial chart lacks `alloted_date` and so offers five of these six,
 * the allotment list three.
 */
const FILTERS = {
  branch: 'Branch',
  routeno: 'Route No',
  alloted_area: 'Alloted Area',
  alloted_date: 'Alloted Date',
  employee_name: 'Employee Name',
  employee_id: 'Employee id',
}

/**
 * `name`, `columns` and `sheet` are handed on to the list unchanged. The fields below are used up
 * by `chart`.
 */
interface Chart<Row extends object> extends Pick<ScopedList<Row>, 'name' | 'columns' | 'sheet'> {
  address: string
  params?: Record<string, unknown>
  /** Returns the rows to show from those in the response. */
  toRows?(rows: Row[]): Row[]
  /** Returns the count shown below the list. */
  count?(rows: readonly Row[]): number
  /** The message if the server answers 404. By default, the list then counts as empty. */
  missing?: string
}

/** Returns the definition of a chart, which loads all its rows at once and is filtered in the browser. */
const chart = <Row extends object>({
  address,
  params,
  toRows = (rows) => rows,
  count = ({ length }) => length,
  missing,
  ...shown
}: Chart<Row>): ScopedList<Row> => ({
  ...shown,
  paged: false,
  // `ask` takes no arguments and always requests the full chart, so the scope stays empty.
  scope: () => Promise.resolve({}),
  async ask() {
    // This has to come before `rowsOrNone`, which would treat a 404 as an empty list. With a
    // `missing` message, the 404 becomes a `NotListedError` first. Other errors are thrown on as
    // they are.
    const answer = $api.get(address, { params }).catch((error: unknown) => {
      throw missing && isNotFound(error) ? new NotListedError(missing) : error
    })
    const rows = await rowsOrNone<Row>(answer)
    // The count is taken after `toRows`. Where rows are merged by employee, the number of rows is
    // already the number of people.
    return { data: { data: toRows(rows), count: count(rows) } }
  },
  filters: Object.entries(FILTERS)
    .filter(([column]) => shown.columns.some(({ value }) => value === column))
    .map(([column, label]): ScopedFilter => ({
      column,
      key: column,
      label,
      narrows: true,
      selectsAll: false,
      // The options come from the rows themselves, so they need no request of their own.
      offers: (rows) => distinctValues(rows, column),
    })),
})

/** The default chart. After the "Route Change" dialog, phone numbers in its workbook have prefixes. */
export const technicalChart = (isReadAgain: () => boolean) =>
  chart<ChartRow>({
    name: 'Default Chart',
    address: 'get_technical_chart',
    // `isReadAgain` is called for each response, not once when the chart is defined, so one
    // definition can serve both forms. The number 98100 with the prefix +91 is exported as "98100"
    // at first and as "+91 98100" later. The screen is unaffected, because its column formats
    // `official_no` without prefixes.
    toRows: (rows) =>
      onePerEmployee(rows).map((row) => ({
        ...row,
        contact_no: (isReadAgain() ? joinWithPrefixes : joinNumbers)(row.official_no),
      })),
    columns:
      columnsOf(`branch routeno alloted_area official_no employee_id employee_name alloted_date two_wheeler
      designation doj personal_no residential_area qualification total_lift total_cus total_live no_of_opening
      total_lsd mod cancelled week_off safety_shoe_size`),
    sheet: columnsOf(
      `branch area routeno alloted_area contact_no employee_id employee_name alloted_date two_wheeler designation
      doj personal_no residential_area qualification total_lift total_cus total_live total_lsd mod cancelled
      week_off safety_shoe_size`,
      SHEET_TITLES,
    ),
  })

/**
 * Differs from the default chart in that its workbook never has prefixes. The workbook also holds
 * `mod` and `cancelled`, which the screen leaves out, but not `personal_no`.
 */
export const technicalChartAll = () =>
  chart<ChartRow>({
    name: 'All Chart',
    address: 'get_technical_chart_all',
    toRows: (rows) =>
      onePerEmployee(rows).map((row) => ({ ...row, contact_no: joinNumbers(row.official_no) })),
    columns:
      columnsOf(`branch routeno alloted_area official_no employee_id employee_name alloted_date two_wheeler
      designation doj personal_no residential_area qualification total_lift total_cus total_live total_lsd week_off
      safety_shoe_size`),
    sheet: columnsOf(
      `branch area routeno alloted_area contact_no employee_id employee_name alloted_date two_wheeler designation
      doj residential_area qualification total_lift total_cus total_live total_lsd mod cancelled week_off
      safety_shoe_size`,
      SHEET_TITLES,
    ),
  })

/**
 * Keeps one row for each route, so `count` has to be `countEmployees`: a person with two routes
 * fills two rows but counts once.
 */
export const technicalChartCommercial = () =>
  chart<ChartRow>({
    name: 'Commercial Chart',
    address: 'get_technical_chart_commercial',
    // The joined texts get fields of their own. If they replaced `official_no` and
    // `s_official_mobile`, the columns on screen would fail, since `joinNumbers` expects arrays
    // there.
    toRows: (rows) =>
      rows.map((row) => ({
        ...row,
        official_no_x: joinNumbers(row.official_no),
        s_official_mobile_x: joinNumbers(row.s_official_mobile),
      })),
    count: countEmployees,
    columns: columnsOf(
      `branch route alloted_area routeno official_no employee_id employee_name designation two_wheeler personal_no
      doj residential_area qualification m_routeno s_name s_official_mobile total_lift total_cus total_live
      total_lsd mod cancelled private gov week_off`,
      COMMERCIAL_TITLES,
    ),
    sheet: columnsOf(
      `branch route alloted_area routeno official_no_x employee_id employee_name designation two_wheeler doj
      residential_area qualification m_routeno s_name s_official_mobile_x total_lift total_cus total_live
      no_of_opening total_lsd mod cancelled private gov week_off`,
      { ...SHEET_TITLES, ...COMMERCIAL_TITLES },
    ),
  })

/** The list of who held which route, and until when. */
export const routeAllotmentList = () =>
  chart<ChartRow>({
    name: 'Route Allotment List',
    address: 'employee_record',
    params: { active: true, entity_id: session.text('ENTITY_ID') },
    missing: 'Earlier route allotments are not available here',
    columns: columnsOf('routeno alloted_area employee_name empno effective_from effective_to reporting', {
      empno: 'Employe No',
      effective_from: 'Effective From',
      effective_to: 'Effective To',
      reporting: 'Reporting To',
    }),
  })
