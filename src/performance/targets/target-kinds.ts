import type { CopyScope } from './build-rows'

/** How one of the many target grids is read, edited and stored. */
export interface TargetKind {
  /** Where the employee KPIs with their targets come from. */
  read: 'many' | 'year' | 'edit' | 'assigned' | 'whole year'
  /** What the read is narrowed to. */
  frequency_list?: string[]
  /** Only the first target of each employee counts. */
  firstOfEmployee?: boolean
  /** The periods above the grid: chosen months, a chosen frequency, days, or what the target itself says. */
  choice: 'months' | 'frequency' | 'days' | 'fixed'
  /** Months that are not chosen are left out instead of hidden. */
  onlyChosen?: boolean
  steps: 'stored' | 'derived'
  /** Negative values can be typed. */
  signed: boolean
  copies: CopyScope[]
  /** A request that goes before all others; whatever it answers, the save goes on. */
  first?: 'update_set_target_with_year' | 'monthly_actual_inactive'
  /** Further members of a new target. */
  header: ('round_off' | 'custom_month')[]
  /** The closing of the target before names its id twice. */
  closingId?: boolean
  /** The levels carry the round-off as well. */
  roundsLevels?: boolean
  /** No target begins before its employee got the KPI. */
  limited?: boolean
  /** The levels are kept as texts with two decimals, and 0 for nothing. */
  texts?: boolean
  /** Stored one target at a time, under the financial year of its date, together with the values of single periods. */
  single?: boolean
}

const typed = { signed: true, steps: 'stored' } as const
const twoCopies: CopyScope[] = ['below', 'period below']

export const targetKinds = {
  // New targets, in the four tabs of their window.
  newMonthly: {
    ...typed,
    read: 'many',
    choice: 'months',
    onlyChosen: true,
    copies: twoCopies,
    header: ['round_off'],
    roundsLevels: true,
  },
  newNonMonthly: {
    ...typed,
    read: 'many',
    choice: 'frequency',
    copies: ['period below'],
    header: ['round_off'],
    roundsLevels: true,
    limited: true,
  },
  newDaily: {
    read: 'year',
    choice: 'days',
    steps: 'stored',
    signed: false,
    copies: ['below'],
    header: [],
    limited: true,
  },
  newCustom: {
    ...typed,
    read: 'many',
    choice: 'months',
    copies: twoCopies,
    header: ['round_off', 'custom_month'],
    roundsLevels: true,
  },

  // The current target of one employee KPI.
  edit: {
    read: 'year',
    firstOfEmployee: true,
    choice: 'fixed',
    steps: 'stored',
    signed: false,
    copies: ['below'],
    first: 'update_set_target_with_year',
    header: ['round_off', 'custom_month'],
    closingId: true,
    roundsLevels: true,
    limited: true,
  },
  editDaily: {
    read: 'edit',
    frequency_list: ['Daily'],
    choice: 'days',
    steps: 'stored',
    signed: false,
    copies: ['below'],
    header: [],
    closingId: true,
    limited: true,
  },

  // Another frequency: the results of the year are given up for it.
  moved: {
    ...typed,
    read: 'assigned',
    choice: 'fixed',
    copies: ['below'],
    first: 'monthly_actual_inactive',
    header: [],
    closingId: true,
    limited: true,
  },
  movedToCustom: {
    ...typed,
    read: 'assigned',
    choice: 'months',
    copies: ['below'],
    first: 'monthly_actual_inactive',
    header: ['round_off', 'custom_month'],
    roundsLevels: true,
    limited: true,
  },

  // Many targets at once.
  manyMonthly: {
    ...typed,
    read: 'edit',
    frequency_list: ['Monthly'],
    choice: 'months',
    copies: twoCopies,
    header: ['round_off'],
    roundsLevels: true,
    limited: true,
  },
  manyNonMonthly: {
    ...typed,
    read: 'edit',
    frequency_list: ['Quarterly', 'HalfYearly', 'Yearly'],
    choice: 'frequency',
    copies: ['period below'],
    header: [],
    closingId: true,
    limited: true,
  },
  manyCustom: {
    ...typed,
    read: 'edit',
    frequency_list: ['Custom'],
    choice: 'months',
    copies: ['below'],
    header: ['round_off', 'custom_month'],
    roundsLevels: true,
    limited: true,
  },

  // New targets for the people whose results are being entered.
  besideMonthly: {
    read: 'whole year',
    choice: 'months',
    steps: 'derived',
    signed: false,
    copies: ['period'],
    header: [],
    texts: true,
    single: true,
  },
  besideNonMonthly: {
    read: 'whole year',
    choice: 'frequency',
    steps: 'derived',
    signed: false,
    copies: ['period'],
    header: [],
    texts: true,
    single: true,
  },

  // The target of one employee KPI, opened from the entry of its results.
  fromActualsMonthly: {
    read: 'year',
    firstOfEmployee: true,
    choice: 'months',
    steps: 'derived',
    signed: true,
    copies: ['below'],
    first: 'update_set_target_with_year',
    header: [],
    limited: true,
    texts: true,
  },
  fromActualsNonMonthly: {
    read: 'year',
    firstOfEmployee: true,
    choice: 'fixed',
    steps: 'derived',
    signed: false,
    copies: ['every'],
    first: 'update_set_target_with_year',
    header: [],
    closingId: true,
    limited: true,
    texts: true,
  },
} satisfies Record<string, TargetKind>
