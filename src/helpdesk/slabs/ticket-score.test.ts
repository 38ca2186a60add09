/*
 * Checks the score against a fixed due date, shifting the finishing time by a number of days in
 * each case.
 */
import { expect, test } from 'vitest'
import { ticketScore, type ScoreBand } from './ticket-score'

const band = (from: number, to: number | null, percentage: number): ScoreBand => ({ from, to, percentage })
/**
 * A limit of 0 counts as not set, so the first band matches no delay, and 0.5 days gives null.
 */
const first = [band(0, 0, 100), band(1, null, 0)]
const steps = [band(1, 3, 80), band(4, 7, 50), band(8, null, 0)]
const due = new Date('2026-03-02T12:00:00')

test.each([
  ['early, default bands', first, -1, 100, null],
  ['half a day late, default bands', first, 0.5, 0, null],
  ['three days late, default bands', first, 3, 0, 0],
  ['inside a band', steps, 2.5, 0, 80],
  ['between two bands', steps, 3.5, 0, null],
  ['beyond all ends', steps, 9, 0, 0],
  ['a band without an end before others', [band(1, 5, 60), band(2, null, 10)], 3, 0, 10],
  ['no bands', [], 0, 100, null],
])('calculates the score of a ticket: %s', (_, bands, late, without_slab, with_slab) => {
  // Whole and half days are whole milliseconds, so the delay comes back exactly and needs no
  // rounding.
  const now = new Date(due.getTime() + late * 86_400_000)
  expect(ticketScore(due, now, bands)).toEqual({
    time_taken_to_close: late,
    without_slab,
    with_slab,
    slab_flag: bands.length > 0,
  })
})
