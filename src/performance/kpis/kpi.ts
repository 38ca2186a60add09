import { session } from '@/frame/session/session'
import { toIds, type Id } from '@/kit/values/ids'

/** A KPI as edited in the forms. */
export interface KpiForm {
  kpi_name: string
  description: string
  measures: string
  kpi_type_id: Id | null
  uom_id: Id | null
  dept_list: Id[]
  sub_dept_list: Id[]
  desig_list: Id[]
  calc_method: string | null
  age_variance_formula: string | null
  target_mode: string | null
  target_updation: boolean
  actual_updation: boolean
  kpi_industry: Id | null
  kpi_process_id: Id[]
  kpi_role_id: Id[]
  skills_id: Id[]
  competencies_id: Id[]
}

export type StoredKpi = { [Field in keyof KpiForm]: KpiForm[Field] | null } & {
  id: Id
  kpi_code: string | null
  /** The industries of a KPI from the template library. */
  industry_id_mutiple?: Id[] | null
  kpi_type_name: string | null
  uom_name: string | null
  dept_name: string[] | null
  sub_dept_name: string[] | null
  desig__name: string[] | null
}

export const calculationMethods = [
  { title: 'Sum', value: 'sum' },
  { title: 'AVG', value: 'avg' },
  { title: 'Weighted Avg', value: 'weighted_avg' },
]

/** The ways in which actuals are entered: by another program or by users. */
export const targetModes = [
  { title: 'Automated', value: 'automated' },
  { title: 'Manual', value: 'manual' },
]

export const blankKpi = (): KpiForm => ({
  kpi_name: '',
  description: '',
  measures: '',
  kpi_type_id: null,
  uom_id: null,
  dept_list: [],
  sub_dept_list: [],
  desig_list: [],
  calc_method: null,
  age_variance_formula: 'Target-Actual',
  target_mode: null,
  target_updation: false,
  actual_updation: false,
  kpi_industry: null,
  kpi_process_id: [],
  kpi_role_id: [],
  skills_id: [],
  competencies_id: [],
})

const LISTS = [
  'dept_list',
  'sub_dept_list',
  'desig_list',
  'kpi_process_id',
  'kpi_role_id',
  'skills_id',
  'competencies_id',
] as const

/** Converts a saved KPI for the forms. */
export function shownKpi(stored: StoredKpi): KpiForm {
  const shown = blankKpi()
  for (const field of Object.keys(shown))
    Object.assign(shown, { [field]: Reflect.get(stored, field) ?? Reflect.get(shown, field) })
  for (const list of LISTS) shown[list] = toIds(stored[list])
  // The library's dialog and the upload only save the mode, so the switch follows it.
  if (stored.target_mode) shown.actual_updation = stored.target_mode === 'automated'
  return { ...shown, age_variance_formula: stored.age_variance_formula }
}

/** Fields that only the KPI's page shows. The library's dialog does not send them. */
const PAGE_FIELDS = [
  'age_variance_formula',
  'target_updation',
  'actual_updation',
  'skills_id',
  'competencies_id',
] as const

/** Returns the record to save. On the KPI's page, a switch decides how actuals are entered. */
export function kpiBody(form: KpiForm, whole: boolean) {
  const user = session.text('USER_ID')
  const record = { ...form, created_by: user, updated_by: user, entity: session.text('ENTITY_ID') }
  if (whole) return { ...record, target_mode: form.actual_updation ? 'automated' : 'manual' }
  return Object.fromEntries(
    Object.entries(record).filter(([field]) => !PAGE_FIELDS.some((name) => name === field)),
  )
}
