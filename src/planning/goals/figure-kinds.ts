import { $tenant } from '@/frame/http'
import { listOf } from '@/kit/requests/list-of'
import type { Month } from '@/performance/year/appraisal-year'
import {
  actualRows,
  changedRows,
  lockedPeriods,
  pastAndComing,
  targetRows,
  withLatest,
  type FigureForm,
  type FigureRow,
  type PeriodFrequency,
  type StoredFigure,
} from './goal-figures'

export interface FigureKind {
  title: string
  /** What is stored for the goal already. */
  reads: string
  /** That fills the table; else it begins empty. */
  fills: boolean
  typed: 'target' | 'actual'
  /** The rows shown themselves are changed, also to another year when one is chosen. */
  moves?: boolean
  lockedMonths(months: readonly Month[], today: Date): string[]
  lockedPeriods(frequency: PeriodFrequency, year: string, today: Date): string[]
  /** Said when all rows are locked. */
  closed: string
  store(rows: readonly FigureRow[], form: FigureForm): Promise<unknown>
  saved: string
}

const TARGETS = 'get_business_target_dataset/'
const ACTUALS = 'get_business_actual_dataset/'
const none = () => []

/** How the figures of a goal are entered: its targets, the results for them, and corrections of these. */
export const figureKinds = {
  set: {
    title: 'Set Goal',
    reads: TARGETS,
    fills: false,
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
    reads: TARGETS,
    fills: true,
    typed: 'actual',
    lockedMonths: none,
    lockedPeriods,
    closed:
      'First results are not taken for these periods now. Where there are some already, "Edit" adds the others.',
    store: (rows, form) =>
      $tenant.post('business_actuals_multiple_insert', { business_actual: actualRows(rows, form) }),
    saved: 'Updated Sucessfully',
  },
  edit: {
    title: 'Edit actuals',
    reads: ACTUALS,
    fills: true,
    typed: 'actual',
    moves: true,
    lockedMonths: pastAndComing,
    lockedPeriods: none,
    closed: 'Only the result of the current month can be changed. It is not among the months chosen.',
    async store(rows, form) {
      const latest = listOf<StoredFigure>(await $tenant.get(ACTUALS, { params: { id: form.goal.id } }))
      await $tenant.put('bulk_update_business_actual', {
        business_actual: changedRows(withLatest(rows, latest, form), form),
      })
    },
    saved: 'Updated Sucessfully',
  },
} satisfies Record<string, FigureKind>
