import { session } from '@/frame/session/session'
import type { Frequency } from '../year/appraisal-year'
import { endYear, deactivateActuals, type Preparation } from './before-targets'
import { acceptsFrequency, type CopyScope, type StepSource } from './build-rows'
import { byDays, byFrequency, byMonths, fixed, type PeriodChoice } from './period-choices'
import {
  firstOfEach,
  manyTargets,
  targetsOfAllYears,
  targetsOfYear,
  targetsToEdit,
  type TargetReader,
} from './read-targets'
import type { StoredKind } from './target-bodies'
import type { AssignedTarget } from './target-record'
import { oneByOne, together, type TargetStorage } from './target-storage'

/** How one of the many target grids loads, edits and saves its targets. */
export interface TargetKind extends StoredKind {
  read: TargetReader
  choice: PeriodChoice
  /** Whether all months are selected at first. By default, none are. */
  selectsAllMonths?(loaded: readonly AssignedTarget[], frequency: Frequency): boolean
  /** Whether months that are not selected have no rows, instead of hidden ones. */
  onlyChosen?: boolean
  /** With `derived`, the levels are also saved as text with two decimals, and empty ones as 0. */
  steps: StepSource
  /** The heading of the column that switches between amounts and percentages. Most grids have none. */
  switchText?: string
  /** Whether users can type "-". Saved and pasted negative values are always accepted. */
  signed: boolean
  copies: CopyScope[]
  /** Runs before the new targets are created. */
  prepare?: Preparation
  stores: TargetStorage
  /** Whether a target cannot begin before its employee got the KPI. */
  limited?: boolean
}

const firstHasFrequency: TargetKind['selectsAllMonths'] = ([first], frequency) =>
  first?.vr_set_target_frequency === frequency
const someAcceptFrequency: TargetKind['selectsAllMonths'] = (loaded, frequency) =>
  loaded.some((target) => acceptsFrequency(target, frequency))

const asChosen: TargetKind['customMonths'] = (_, chosen) => chosen
const asBefore: TargetKind['customMonths'] = ({ custom_month }) => custom_month

const typed = { signed: true, steps: 'stored', stores: together } as const
const counted = { signed: false, steps: 'stored', stores: together } as const
const twoCopies: CopyScope[] = ['below', 'period below']

export const targetKinds = {
  // New targets, in the four tabs of their dialog.
  newMonthly: {
    ...typed,
    read: manyTargets,
    choice: byMonths,
    selectsAllMonths: firstHasFrequency,
    onlyChosen: true,
    copies: twoCopies,
    rounds: true,
  },
  newNonMonthly: {
    ...typed,
    read: manyTargets,
    choice: byFrequency,
    copies: ['period below'],
    rounds: true,
    limited: true,
  },
  newDaily: { ...counted, read: targetsOfYear, choice: byDays, copies: ['below'], limited: true },
  newCustom: {
    ...typed,
    read: manyTargets,
    choice: byMonths,
    selectsAllMonths: firstHasFrequency,
    copies: twoCopies,
    rounds: true,
    customMonths: asChosen,
  },

  // The current target of one employee KPI.
  edit: {
    ...counted,
    read: firstOfEach(targetsOfYear),
    choice: fixed,
    copies: ['below'],
    prepare: endYear,
    rounds: true,
    customMonths: asBefore,
    closingId: true,
    limited: true,
  },
  editDaily: {
    ...counted,
    read: targetsToEdit('Daily'),
    choice: byDays,
    copies: ['below'],
    closingId: true,
    limited: true,
  },

  // A change of frequency, for which the actuals of the year are given up.
  moved: {
    ...typed,
    read: targetsOfYear,
    startsEmpty: true,
    switchText: 'Amt / %',
    choice: fixed,
    copies: ['below'],
    prepare: deactivateActuals,
    closingId: true,
    limited: true,
  },
  movedToCustom: {
    ...typed,
    read: targetsOfYear,
    startsEmpty: true,
    choice: byMonths,
    copies: ['below'],
    prepare: deactivateActuals,
    rounds: true,
    customMonths: asChosen,
    limited: true,
  },

  // Several targets at once.
  manyMonthly: {
    ...typed,
    read: targetsToEdit('Monthly'),
    choice: byMonths,
    selectsAllMonths: someAcceptFrequency,
    copies: twoCopies,
    rounds: true,
    limited: true,
  },
  manyNonMonthly: {
    ...typed,
    read: targetsToEdit('Quarterly', 'HalfYearly', 'Yearly'),
    choice: byFrequency,
    copies: ['period below'],
    closingId: true,
    limited: true,
  },
  manyCustom: {
    ...typed,
    read: targetsToEdit('Custom'),
    choice: byMonths,
    selectsAllMonths: someAcceptFrequency,
    copies: ['below'],
    rounds: true,
    customMonths: asBefore,
    limited: true,
  },

  // New targets for the employees whose actuals are being entered.
  besideMonthly: {
    read: targetsOfAllYears(),
    choice: byMonths,
    steps: 'derived',
    signed: false,
    copies: ['period'],
    stores: oneByOne,
  },
  besideNonMonthly: {
    read: targetsOfAllYears(() => ({ entity_id: session.text('ENTITY_ID') })),
    choice: byFrequency,
    steps: 'derived',
    signed: false,
    copies: ['period'],
    stores: oneByOne,
  },

  // The target of one employee KPI, opened while its actuals are being entered.
  fromActualsMonthly: {
    ...typed,
    read: firstOfEach(targetsOfYear),
    choice: byMonths,
    selectsAllMonths: someAcceptFrequency,
    steps: 'derived',
    copies: ['below'],
    prepare: endYear,
    limited: true,
  },
  fromActualsNonMonthly: {
    ...counted,
    read: firstOfEach(targetsOfYear),
    choice: fixed,
    steps: 'derived',
    copies: ['every'],
    prepare: endYear,
    closingId: true,
    limited: true,
  },
} satisfies Record<string, TargetKind>
