/*
 * Defines the columns of a KPI list as data: a heading, the field to read and, where the raw value
 * does not read well, a function that formats it.
 */
import type { Column } from '@/kit/lists/record-rows'
import { achievementLabel } from '../scorecard/achievement'
import type { StoredKpi } from './kpi'

/**
 * Null gives an empty text, and ['Sales', 'Service'] gives "Sales,Service".
 */
const joined = (names: unknown) => [names ?? []].flat().join(',')

export const kpiColumns: Column<StoredKpi>[] = [
  { text: 'Kpi Code', value: 'kpi_code' },
  { text: 'Kpi Name', value: 'kpi_name', lead: true, width: 180 },
  { text: 'Description', value: 'description' },
  { text: 'Kpi Type', value: 'kpi_type_name' },
  { text: 'Uom', value: 'uom_name' },
  { text: 'Department', value: 'dept_name', format: joined, width: 260 },
  { text: 'Sub Department', value: 'sub_dept_name', format: joined },
  { text: 'Calculation Methodology', value: 'calc_method' },
  {
    text: 'Achievement %',
    value: 'age_variance_formula',
    format: (way) => achievementLabel(way as string | null),
  },
]
