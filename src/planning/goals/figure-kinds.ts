/*
 * Describes the three ways to enter figures as objects of one shape, so that the same table can
 * serve them all. Each object decides which rows are locked, which column is typed and how the
 * rows are sent. `readFigures` supplies the saved figures, reduced to the latest of each period,
 * and `store` turns the edited rows into requests. If a request fails, the promise of `store`
 * rejects.
 */
import { $tenant } from '@/frame/requests/http'
import { rowsOrNone } from '@/kit/requests/list-of'
import { ExplainedError } from '@/kit/requests/save-failure'
import type { Month } from '@/performance/year/appraisal-year'
import {
  actualRows,
  changedRows,
  hasResult,
  latestFigures,
  lockedPeriods,
  pastAndComing,
  targetRows,
  type FigureForm,
  type FigureRow,
  type Figures,
  type PeriodFrequency,
  type StoredFigure,
} from './goal-figures'
import type { Goal } from './goal'

export interface FigureKind {
  title: string
  /** The saved figures that fill the table at first. Without them, it starts empty. */
  lead?: keyof Figures
  typed: 'target' | 'actual'
  lockedMonths(year: string, months: readonly Month[], today: Date): string[]
  lockedPeriods(frequency: PeriodFrequency, year: string, months: readonly Month[], today: Date): string[]
  /** Whether results can still be entered for locked periods that have none. */
  takesLate?: boolean
  /** Shown if all rows are locked. */
  closed: string
  store(rows: readonly FigureRow[], form: FigureForm): Promise<unknown>
  saved: string
}

const ADDRESSES = { targets: 'get_business_target_dataset/', results: 'get_business_actual_dataset/' }
export const readFigures = async (of: keyof Figures, { id }: Goal) =>
  latestFigures(await rowsOrNone<StoredFigure>($tenant.get(ADDRESSES[of], { params: { id } })))

const addResults = (rows: readonly FigureRow[], form: FigureForm) =>
  $tenant.post('business_actuals_multiple_insert', { business_actual: actualRows(rows, form) })

const none = () => []

/** The ways to enter figures for a goal: its targets, their results, and corrections of results. */
export const figureKinds = {
  set: {
    title: 'Set Goal',
    typed: 'target',
    lockedMonths: none,
    lockedPeriods: none,
    closed: '',
    store: (rows, form) =>
      $tenant.post('business_targets_multiple_insert', { business_target: targetRows(rows, form) }),
    saved: 'Goal Set Sucessfully',
  },
  track: {
    title: 'Track',
    lead: 'targets',
    typed: 'actual',
    lockedMonths: none,
    lockedPeriods,
    takesLate: true,
    closed: 'These periods are closed. Use "Edit" to correct the saved results.',
    async store(rows, form) {
      // Compares text, because a result of 0 is a valid entry: "0" is not empty, although the
      // number 0 would count as false. One cleared result stops the whole save before anything is
      // sent.
      const emptied = rows.filter((row) => hasResult(row) && !String(row.actual ?? ''))
      if (emptied.length)
        throw new ExplainedError(
          `Saved results can be changed here, but not cleared: ${emptied.map(({ month }) => month).join(', ')}.`,
        )
      // Sends all rows, and those without a result carry null.
      await addResults(rows, form)
    },
    saved: 'Updated Sucessfully',
  },
  edit: {
    title: 'Edit actuals',
    lead: 'results',
    typed: 'actual',
    lockedMonths: pastAndComing,
    lockedPeriods: none,
    closed: 'Only the current month can be changed here. For other months, use "Track".',
    async store(rows, form) {
      // Takes each row with a saved result, whether it was edited or not.
      const business_actual = changedRows(rows, form)
      if (business_actual.length) await $tenant.put('bulk_update_business_actual', { business_actual })
      // Rows without a saved result have no id to correct, so they are added once the corrections
      // have succeeded. If Q1 has a saved 9 and Q2 and Q3 have none, typing 8 and 18 corrects Q1,
      // adds Q2 and leaves out the empty Q3.
      const added = rows.filter(({ result, actual }) => !result && String(actual ?? ''))
      if (added.length) await addResults(added, form)
    },
    saved: 'Updated Sucessfully',
  },
} satisfies Record<string, FigureKind>
