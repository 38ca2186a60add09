import { session } from '@/frame/session/session'
import type { Frequency } from '../year/appraisal-year'
import { endYear, giveUpResults, type Preparation } from './before-targets'
import { takesPart, type CopyScope, type StepSource } from './build-rows'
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

/** How one of the many target grids is read, edited and stored. */
export interface TargetKind extends StoredKind {
  read: TargetReader
  choice: PeriodChoice
  /** Whether all months are chosen at first; none are where nothing is said. */
  opensWhole?(loaded: readonly AssignedTarget[], frequency: Frequency): boolean
  /** Months that are not chosen are left out instead of hidden. */
  onlyChosen?: boolean
  /** Derived steps go with levels that are kept as texts with two decimals, and 0 for nothing. */
  steps: StepSource
  /** The heading over the switch between amounts and percent; most have none. */
  switchText?: string
  /** The key "-" can be typed; negative values that are stored or pasted count in every grid. */
  signed: boolean
  copies: CopyScope[]
  /** Goes before all other writes. */
  prepare?: Preparation
  stores: TargetStorage
  /** No target begins before its employee got the KPI. */
  limited?: boolean
}

const firstIsSuch: TargetKind['opensWhole'] = ([first], frequency) =>
  first?.vr_set_target_frequency === frequency
const someFit: TargetKind['opensWhole'] = (loaded, frequency) =>
  loaded.some((target) => takesPart(target, frequency))

const asChosen: TargetKind['customMonths'] = (_, { months }) => months
const asBefore: TargetKind['customMonths'] = ({ custom_month }) => custom_month

const typed = { signed: true, steps: 'stored', stores: together } as const
const counted = { signed: false, steps: 'stored', stores: together } as const
const twoCopies: CopyScope[] = ['below', 'period below']

export const targetKinds = {
  // New targets, in the four tabs of their window.
  newMonthly: {
    ...typed,
    read: manyTargets,
    choice: byMonths,
    opensWhole: firstIsSuch,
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
    opensWhole: firstIsSuch,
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

  // Another frequency: the results of the year are given up for it.
  moved: {
    ...typed,
    read: targetsOfYear,
    anew: true,
    switchText: 'Amt / %',
    choice: fixed,
    copies: ['below'],
    prepare: giveUpResults,
    closingId: true,
    limited: true,
  },
  movedToCustom: {
    ...typed,
    read: targetsOfYear,
    anew: true,
    choice: byMonths,
    copies: ['below'],
    prepare: giveUpResults,
    rounds: true,
    customMonths: asChosen,
    limited: true,
  },

  // Many targets at once.
  manyMonthly: {
    ...typed,
    read: targetsToEdit('Monthly'),
    choice: byMonths,
    opensWhole: someFit,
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
    opensWhole: someFit,
    copies: ['below'],
    rounds: true,
    customMonths: asBefore,
    limited: true,
  },

  // New targets for the people whose results are being entered.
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

  // The target of one employee KPI, opened from the entry of its results.
  fromActualsMonthly: {
    ...typed,
    read: firstOfEach(targetsOfYear),
    choice: byMonths,
    opensWhole: someFit,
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
