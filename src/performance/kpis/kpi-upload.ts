/*
 * Turns an uploaded sheet into KPI records to save, or into a refusal. Missing columns end the
 * work at once; otherwise the rows are read from top to bottom, and the names in their cells are
 * exchanged for ids. The rows share one set of taken names, so their order decides which of two
 * equal names is refused. A single faulty row means that no records are returned.
 */
import type { SheetPlan } from '@/kit/dialogs/SheetUpload.vue'
import { columnName, type FirstSheet, type SheetRow } from '@/kit/values/sheets'
import type { Id } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'
import { textOf } from '@/kit/values/read-cells'
import { inDepartments, namedRecords, type Named } from '@/frame/masters/named-records'
import { rowFaults } from '../row-faults'
import { achievementWays } from '../scorecard/achievement'
import { calculationMethods, targetModes, type KpiForm } from './kpi'

export const KPI_HEADINGS = [
  'Kpi Name',
  'Description',
  'Kpi Type',
  'Uom',
  'Department',
  'Sub Department',
  'Target Mode',
  'Calculation Methodology',
  'Measures',
]

/** A column that the sample does not contain. If it is missing, the server chooses. */
const ACHIEVEMENT = 'Achievement %'

/** The columns that every row has to fill. */
const MANDATORY = ['Kpi Name', 'Kpi Type', 'Uom', 'Department', 'Calculation Methodology']

/** The fields of a KPI that an uploaded row contains. */
export type UploadedKpi = { kpi_name: string } & Partial<Record<keyof KpiForm, unknown>>

export interface KpiLookups {
  departments: Named[]
  subdepartments: Named[]
  units: Named[]
  types: Named[]
  /** The names of the existing KPIs. */
  names: string[]
}

/**
 * Offers each choice under its title and its value, so both "Weighted Avg" and "weighted_avg" lead
 * to the id weighted_avg.
 */
const choices = (list: { title: string; value: string }[]) =>
  list.flatMap(({ title, value }) => [
    { id: value, name: title },
    { id: value, name: value },
  ])

/** Returns the KPIs in an uploaded sheet, or the first error of each row. */
export function planKpiUpload({ names, rows }: FirstSheet, known: KpiLookups): SheetPlan<UploadedKpi> {
  // The sheet's names are in the form that columnName produces, such as "kpiname" for "Kpi Name",
  // so headings are converted before comparing.
  const missing = MANDATORY.filter((heading) => !names.includes(columnName(heading)))
  if (missing.length) return { refusal: `Missing columns: ${missing.join(', ')}` }

  // The keys must equal the headings, because they also find the cells. Their order decides which
  // unknown name in a row is reported first.
  const find = {
    Uom: namedRecords(known.units),
    'Kpi Type': namedRecords(known.types),
    Department: namedRecords(known.departments),
    'Sub Department': namedRecords(known.subdepartments),
    'Target Mode': namedRecords(choices(targetModes)),
    'Calculation Methodology': namedRecords(choices(calculationMethods)),
    // The names under which these are saved read like other formulas.
    [ACHIEVEMENT]: namedRecords(achievementWays.map(({ title, value }) => ({ id: value, name: title }))),
  }
  const taken = new Set(known.names.map(comparable))

  /** Returns the KPI in a row, or its first error. */
  function read({ number, cells }: SheetRow): UploadedKpi | string {
    const at = (heading: string) => textOf(cells[columnName(heading)])
    const refuse = (heading: string, why: string) => `Row ${number}, ${heading}: ${why}`

    const kpi_name = at('Kpi Name')
    // Runs before the check for taken names, so a row with a taken name and no unit is reported
    // for the empty unit.
    for (const heading of MANDATORY) if (!at(heading)) return refuse(heading, 'is empty')
    if (taken.has(comparable(kpi_name))) return refuse('Kpi Name', `${kpi_name} already exists`)
    // Reserves the name for the rows below: after "New", a row with "new " is refused. This
    // happens before the lookups, so a row that fails there still holds its name.
    taken.add(comparable(kpi_name))

    const found: Partial<Record<keyof typeof find, Id[]>> = {}
    for (const [heading, lookUp] of Object.entries(find)) {
      // True for Department and Sub Department, whose cells may hold several names separated by
      // commas. Other cells are looked up whole.
      const isList = heading.endsWith('Department')
      const words = isList ? at(heading).split(',') : [at(heading)]
      const fits = heading === 'Sub Department' ? inDepartments(at('Department')) : undefined
      const ids: Id[] = []
      // Empty pieces are skipped, so an empty optional cell gives an empty list instead of an
      // error, and the defaults below apply.
      for (const word of words.map((text) => text.trim()).filter(Boolean)) {
        const { id, fault } = lookUp(word, fits)
        if (fault !== undefined) return refuse(heading, fault)
        ids.push(id)
      }
      found[heading as keyof typeof find] = ids
    }
    const [way] = found[ACHIEVEMENT] ?? []
    return {
      kpi_name,
      description: at('Description') || null,
      measures: at('Measures') || null,
      kpi_type_id: found['Kpi Type']?.[0],
      uom_id: found.Uom?.[0],
      dept_list: found.Department,
      sub_dept_list: found['Sub Department'],
      target_mode: found['Target Mode']?.[0] ?? 'manual',
      calc_method: found['Calculation Methodology']?.[0],
      ...(way ? { age_variance_formula: way } : {}),
    }
  }
  const planned = rows.map(read)
  const faults = planned.filter((row) => typeof row === 'string')
  return faults.length ? rowFaults(faults) : { records: planned as UploadedKpi[] }
}
