import { expect, it } from 'vitest'
import { reportingDefaults, reportingMap } from './reporting-line'
import { countAppraisers, putUnder, reportingRow, type ReportingEmployee } from './reporting-rows'

// 1 leads 2 leads 3 leads 4; the head of 5 has left; 6 is put above 7 by text; 8 reports to itself.
const parentOf = reportingMap([
  { id: 1, reporting_to: 0 },
  { id: 2, reporting_to: 1 },
  { id: 3, reporting_to: 2 },
  { id: 4, reporting_to: 3 },
  { id: 5, reporting_to: 99 },
  { id: 6, reporting_to: null },
  { id: 7, reporting_to: '6' },
  { id: 8, reporting_to: 8 },
])

it.each([
  ['at the top', 1, [1], 1],
  ['one step below the top', 2, [2], 1],
  ['two steps below the top', 3, [3, 2], 1],
  ['further down', 4, [4, 3], 2],
  ['under somebody who has left', 5, [5], 5],
  ['under an id held as text', 7, [7], 6],
  ['under nobody but itself', 8, [8], 8],
  ['not among the active', 50, [50], 50],
])('proposes appraisers and reviewer for a head %s', (_, head, appraisers, reviewer) => {
  expect(reportingDefaults(parentOf, head)).toEqual({ appraisers, reviewer })
})

it('lets the second appraiser review when there shall be one only', () => {
  const row = reportingRow({ id: 9 } as ReportingEmployee)
  const other = reportingRow({ id: 10 } as ReportingEmployee)
  putUnder(row, 4, parentOf)
  putUnder(other, 1, parentOf)

  countAppraisers(row, 1)
  expect(row).toMatchObject({ appraisers: 1, appraiser1: 4, appraiser2: null, reviewer: 3 })
  countAppraisers(row, 2)
  expect(row).toMatchObject({ appraisers: 2, appraiser2: null, reviewer: 3 })

  countAppraisers(other, 2)
  countAppraisers(other, 1)
  expect(other.reviewer).toBeNull()
})
