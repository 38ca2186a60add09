/*
 * Describes the store master, whose many columns appear in three arrangements: active list,
 * inactive list and exported workbook. They are put together from the shared pieces `beforePlace`
 * and `afterPlace`, so a column added to a piece shows up in all three. Both forms share one list
 * of fields.
 */
import { column, date, form, SERIAL_NUMBER, text } from '@/frame/masters/definition'
import { organisationMaster } from '@/frame/masters/groups/organisation-master'
import { organisationScreens } from './screens'

const beforePlace = [column('Code', 'code'), column('Name', 'name')]
/**
 * The `as const` keeps `end` a literal type; in an array like this it would otherwise widen to
 * `string`.
 */
const afterPlace = [
  column('Zone', 'zone'),
  column('Mall_high_street', 'mallhighstreet'),
  column('Category1', 'cat1'),
  column('Category2', 'cat2'),
  column('Cityclass', 'cityclass'),
  { ...column('Sqft_area_carpet', 'sqftareacarpet'), align: 'end' as const },
  column('Opendate', 'opendate'),
  column('Closedate', 'closedate'),
  column('Ero', 'ero'),
  column('Ero_code', 'ero_code'),
  column('Zonal_manager', 'zonal_manager'),
  column('Zonal_mgr_code', 'zonalmgrcode'),
  column('Hod_name', 'hod_name'),
  column('Hod', 'hod'),
]

/** Headings that are spelled differently in the exported workbook. */
const workbookHeadings: Record<string, string> = {
  mallhighstreet: 'Mall high street',
  cat1: 'Category 1',
  cat2: 'Category 2',
  sqftareacarpet: 'Sqftareacarpet',
}

/**
 * Code and name are the only required fields. The closing date is tied to the opening date through
 * `follows`, which must match that field's name.
 */
const fields = [
  text('code', 'Code', { required: 'Code is required' }),
  text('name', 'Name', { required: 'Name is required' }),
  text('open', 'Opening value'),
  text('zone', 'Zone'),
  text('mallhighstreet', 'Mall or high street'),
  text('cat1', 'Category 1'),
  text('cat2', 'Category 2'),
  text('cityclass', 'City class'),
  text('sqftareacarpet', 'Carpet area (sq ft)'),
  date('opendate', 'Opening date'),
  date('closedate', 'Closing date', { follows: 'opendate' }),
  text('ero', 'ERO'),
  text('ero_code', 'ERO code'),
  text('zonal_manager', 'Zonal manager'),
  text('zonalmgrcode', 'Zonal manager code'),
  text('hod_name', 'Head of department'),
  text('hod', 'Head of department code'),
  text('country', 'Country'),
  text('state', 'State'),
  text('city', 'City'),
]

/**
 * The inactive list puts the country before `open` and state and city after it. For the export,
 * each column is copied with its heading looked up by field: `cat1` changes from `Category1` to
 * `Category 1`, while `zone` has no entry and keeps `Zone`. The copies leave the headings on
 * screen as they are.
 */
export const store = organisationMaster({
  title: 'Stores',
  one: 'store',
  table: 'store',
  ...organisationScreens.store,
  naming: 'name',
  columns: [...beforePlace, column('open', 'open'), ...afterPlace],
  inactiveColumns: [
    ...beforePlace,
    column('Country', 'country'),
    column('open', 'open'),
    column('State', 'state'),
    column('City', 'city'),
    ...afterPlace,
  ],
  export: {
    file: 'Stores',
    columns: [
      SERIAL_NUMBER,
      ...beforePlace,
      column('Open', 'open'),
      ...afterPlace.map((one) => ({ ...one, text: workbookHeadings[one.value] ?? one.text })),
    ],
  },
  add: form({ heading: 'Add Store', fields }),
  edit: form({ heading: 'Edit Store', fields }),
})
