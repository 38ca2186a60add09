/*
 * Checks the colours of statuses in two ways: that each status gets the expected one of the shared
 * colour sets, and that the text of each set contrasts enough with its background.
 */
import { expect, test } from 'vitest'
import { AMBER, BLUE, GREEN, GREY, RED, statusColours, type StatusColours } from './status-colours'

// Part of a status is not enough to decide: 'Not Completed' is amber although 'completed' is
// green. 'constructor' is a property that plain objects inherit, so a careless lookup by name
// would find a function instead of grey.
test.each<[colour: string, statuses: string, StatusColours]>([
  ['blue', 'Assigned, reassigned, In progress, Scheduled, Start, Quotation Incomplete', BLUE],
  ['amber', 'Just Created, Pending, Open, Ticket Raised, Hold, On Hold, resubmitted', AMBER],
  ['amber', 'Quotation Created, Contract Generated, Contract Resubmitted, Technical Approved', AMBER],
  ['amber', 'Awaiting response, Reopened, Not Completed, DFR, ANR, Expiry', AMBER],
  ['green', 'Approved, Contract Approved, Realization Accepted, Live, Closed, completed', GREEN],
  ['red', 'Rejected, Reject, Customer Rejected, Lift Rejected, Realization Rejected', RED],
  ['red', "Cancelled, Quotation Cancelled, abandoned, couldn't completed", RED],
  ['grey', 'Contract Created, Contract Renewed, Merged with O/S-CN-1209, LSD, Ticket Edited', GREY],
  ['grey', 'Not Approved, Approved for rejection, Pending Approval, constructor', GREY],
])('shows in %s: %s', (_, statuses, colours) => {
  // Compares by identity, so an equal copy of a colour set would fail. The statuses left over
  // appear in the failure message.
  expect(statuses.split(', ').filter((status) => statusColours(status) !== colours)).toEqual([])
})

/** Returns how bright a colour looks, from 0 to 1. */
function luminance(colour: string): number {
  // Needs colours written as #rrggbb. The short form #rgb would give NaN for blue and fail the
  // test.
  const [red, green, blue] = [1, 3, 5].map((start) => {
    const part = parseInt(colour.slice(start, start + 2), 16) / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

test('statuses are readable on their background', () => {
  // The background has to be the lighter of the two, as the ratio would otherwise be below 1.
  for (const { color, background } of [BLUE, AMBER, GREEN, RED, GREY])
    expect((luminance(background) + 0.05) / (luminance(color) + 0.05)).toBeGreaterThan(4.5)
})
