/*
 * Checks the rules that derive appraisers and a reviewer from a chain of heads, detect loops, and
 * adjust a row when the number of appraisers changes. The cases share one small map of heads,
 * which none of them changes.
 */
import { expect, it } from 'vitest'
import { reportingDefaults, reportingMap, wouldLoop } from './reporting-line'
import { setAppraiserCount, putUnder, reportingRow, type ReportingEmployee } from './reporting-rows'

// 4 reports to 3, 3 to 2, and 2 to 1. The head of 5 has left. 8 reports to itself.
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

// For head 4, the next steps up are 3 and 2, which gives appraisers 4 and 3 and reviewer 2. Head 5
// points to 99, who is not in the map, so 5 fills both roles.
it.each([
  ['at the top', 1, [1], 1],
  ['one step below the top', 2, [2], 1],
  ['two steps below the top', 3, [3, 2], 1],
  ['further down', 4, [4, 3], 2],
  ['under someone who has left', 5, [5], 5],
  ['under an id stored as text', 7, [7], 6],
  ['under no one but themselves', 8, [8], 8],
  ['not active', 50, [50], 50],
])('proposes appraisers and a reviewer for people whose head is %s', (_, head, appraisers, reviewer) => {
  expect(reportingDefaults(parentOf, head)).toEqual({ appraisers, reviewer })
})

// From head 4 the path runs over 3 to 2, the employee. For head 8 the walk must end although 8
// leads back to itself.
it.each([
  ['themselves', 1, 1, true],
  ['someone two steps below them', 2, 4, true],
  ['someone above them', 4, 2, false],
  ['someone who reports to themselves', 4, 8, false],
])(
  'finds out whether people who get a new head would report to themselves: %s',
  (_, employee, head, loops) => {
    expect(wouldLoop(parentOf, employee, head)).toBe(loops)
  },
)

it('makes the second appraiser the reviewer if only one appraiser is wanted, and never drops the reviewer', () => {
  const row = reportingRow({ id: 9 } as ReportingEmployee)
  const other = reportingRow({ id: 10 } as ReportingEmployee)
  putUnder(row, 4, parentOf)
  putUnder(other, 1, parentOf)

  // Under 4, the proposal was 4 and 3 with reviewer 2. Dropping to one appraiser moves 3 to
  // reviewer, and going back to two does not restore it.
  setAppraiserCount(row, 1)
  expect(row).toMatchObject({ appraisers: 1, appraiser1: 4, appraiser2: null, reviewer: 3 })
  setAppraiserCount(row, 2)
  expect(row).toMatchObject({ appraisers: 2, appraiser2: null, reviewer: 3 })

  // Under 1 no second appraiser was proposed, so the reviewer stays.
  setAppraiserCount(other, 2)
  setAppraiserCount(other, 1)
  expect(other.reviewer).toBe(1)
})
