import { fullName } from '@/frame/people/user-name'
import type { ListFilter } from '@/kit/lists/filtered-list'
import type { Column } from '@/kit/lists/record-rows'
import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import { reportingDefaults, type ReportingMap } from './reporting-line'

/** An employee without a reporting line, as the server lists them. */
export interface ReportingEmployee {
  id: Id
  name: string
  last_name?: string | null
  designation_name: string | null
  department_name: string | null
  branch_name: string | null
  is_user: boolean | null
  email: string
  appraiser1_name: string | null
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

type NameField = 'email' | 'appraiser1_name' | 'reviewer_name'

/**
 * Returns the distinct values in a column as filter options. The server filters by these values, not by ids.
 */
export const columnChoices = (rows: readonly ReportingEmployee[], field: NameField): Choice[] =>
  [...new Set(rows.map((row) => row[field] ?? ''))]
    .filter(Boolean)
    .sort((a, b) => a.localeCompare(b))
    .map((name) => ({ id: name, name }))

/** Applies the filters for appraisers and reviewers again, because the response may contain other rows. */
export const withPeopleAsked = (rows: readonly ReportingEmployee[], words: Record<string, unknown>) =>
  rows.filter((row) =>
    [
      [words.appraiser_1, 'no_appraiser_1', row.appraiser1_name],
      [words.reviewer_key, 'no_reviewer_key', row.reviewer_name],
    ].every(([asked, none, name]) => asked === none || sameText(asked, name)),
  )

/** An employee with the choices made for them, which are all empty at first. */
export interface ReportingRow extends ReportingEmployee {
  reporting_to: Id | null
  /** Number of appraisers. */
  appraisers: number | null
  appraiser1: Id | null
  appraiser2: Id | null
  reviewer: Id | null
  /** The second appraiser that was proposed from the reporting line. */
  proposed2: Id | null
}

export const columns: Column<ReportingRow>[] = [
  { text: 'Name', value: 'name', width: 120, format: (_, row) => fullName(row) },
  { text: 'Designation', value: 'designation_name' },
  { text: 'Department', value: 'department_name' },
  { text: 'Branch', value: 'branch_name' },
  { text: 'Reporting To', value: 'reporting_to', sortable: false },
  { text: 'No of appraisers', value: 'appraisers', sortable: false },
  { text: 'Appraiser1', value: 'appraiser1', sortable: false },
  { text: 'Appraiser2', value: 'appraiser2', sortable: false },
  { text: 'Reviewer', value: 'reviewer', sortable: false },
]

export const reportingRow = (employee: ReportingEmployee): ReportingRow => ({
  ...employee,
  reporting_to: null,
  appraisers: null,
  appraiser1: null,
  appraiser2: null,
  reviewer: null,
  proposed2: null,
})

/** Whether the user has chosen anything for the employee. */
export const isBegun = ({ reporting_to, appraisers, appraiser1, appraiser2, reviewer }: ReportingRow) =>
  [reporting_to, appraisers, appraiser1, appraiser2, reviewer].some((choice) => choice !== null)

/** Sets the head of an employee, and proposes appraisers and a reviewer from the reporting line. */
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

/** Whether someone else has since given the employee a different head from the one chosen here. */
export function isPutElsewhere({ id, reporting_to }: ReportingRow, before: ReportingMap, now: ReportingMap) {
  const [former, head] = [before, now].map((parentOf) => parentOf.get(String(id)) ?? null)
  return !sameId(head, former) && !sameId(head, reporting_to)
}

/**
 * Sets the number of appraisers. If it is one, the proposed second appraiser becomes the reviewer. Without a
 * proposal, the reviewer stays.
 */
export function setAppraiserCount(row: ReportingRow, count: number) {
  row.appraisers = count
  if (count !== 1) return
  row.appraiser2 = null
  row.reviewer = row.proposed2 ?? row.reviewer
}

/** Returns the fields to save. It also clears the mark of a workbook import. */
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
