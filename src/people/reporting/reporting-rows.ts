import type { ListFilter } from '@/kit/lists/filtered-list'
import { sameId, type Id } from '@/kit/values/ids'
import { reportingDefaults, type ReportingMap } from './reporting-line'

/** An employee whose reporting line is to be set, as the back end lists it. */
export interface ReportingEmployee {
  id: Id
  name: string
  last_name?: string | null
  designation_name: string | null
  department_name: string | null
  branch_name: string | null
  is_user: boolean | null
  email: string
  appraiser1: Id | null
  appraiser1_name: string | null
  reviewer: Id | null
  reviewer_name: string | null
}

const filter = (label: string, key: string) => ({ label, key, none: `no_${key}`, single: true })

export const reportingFilters: readonly ListFilter[] = [
  filter('Name', 'name'),
  filter('Email', 'email'),
  filter('Designation', 'designation_id'),
  filter('Department', 'department_id'),
  filter('Appraiser', 'appraiser_1'),
  filter('Reviewer', 'reviewer_key'),
]

export interface Choice {
  id: Id
  name: string
}

/** What a column of the list holds, each value once, for its filter. */
export function columnChoices(
  rows: readonly ReportingEmployee[],
  id: ChoiceField,
  name: ChoiceField,
): Choice[] {
  const choices = new Map(rows.map((row) => [row[id], { id: row[id] as Id, name: String(row[name] ?? '') }]))
  return [...choices.values()].filter(({ name }) => name).sort((a, b) => a.name.localeCompare(b.name))
}

type ChoiceField = 'email' | 'appraiser1' | 'appraiser1_name' | 'reviewer' | 'reviewer_name'

/** The employee with what has been chosen for it; everything starts empty. */
export interface ReportingRow extends ReportingEmployee {
  reporting_to: Id | null
  /** How many appraisers there are. */
  appraisers: number | null
  appraiser2: Id | null
  /** The second appraiser that followed from the reporting line. */
  proposed2: Id | null
}

export const reportingRow = (employee: ReportingEmployee): ReportingRow => ({
  ...employee,
  reporting_to: null,
  appraisers: null,
  appraiser1: null,
  appraiser2: null,
  reviewer: null,
  proposed2: null,
})

/** Whether something has been chosen for the employee that is not stored yet. */
export const isBegun = ({ reporting_to, appraisers, appraiser1, appraiser2, reviewer }: ReportingRow) =>
  [reporting_to, appraisers, appraiser1, appraiser2, reviewer].some((choice) => choice !== null)

/** Puts the employee under somebody; appraisers and reviewer follow from the reporting line. */
export function putUnder(row: ReportingRow, head: Id | null, parentOf: ReportingMap) {
  row.reporting_to = head
  if (head === null) return
  const { appraisers, reviewer } = reportingDefaults(parentOf, head)
  const [first = null, second = null] = appraisers
  Object.assign(row, {
    appraisers: appraisers.length,
    appraiser1: first,
    appraiser2: second,
    proposed2: second,
    reviewer,
  })
}

/** Whether somebody else has put the employee under another head than the one chosen here, since the lines were read. */
export function isPutElsewhere({ id, reporting_to }: ReportingRow, before: ReportingMap, now: ReportingMap) {
  const [former, head] = [before, now].map((parentOf) => parentOf.get(String(id)) ?? null)
  return !sameId(head, former) && !sameId(head, reporting_to)
}

/** With a single appraiser, the second one that was proposed reviews instead. */
export function countAppraisers(row: ReportingRow, count: number) {
  row.appraisers = count
  if (count !== 1) return
  row.appraiser2 = null
  row.reviewer = row.proposed2
}

/** What is written to the employee; the mark of a workbook import goes. */
export const reportingBody = ({
  appraiser1,
  appraiser2,
  reviewer,
  reporting_to,
  appraisers,
}: ReportingRow) => ({
  appraiser1,
  appraiser2,
  appraiser3: null,
  reviewer,
  reporting_to,
  appraisers,
  emp_up_id: null,
})
