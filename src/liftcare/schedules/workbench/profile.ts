import type { FormStep } from '@/kit/forms/FormSteps.vue'
import type { Stop } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import type { LiftEntry } from '../lift-entry'
import type { LiftInScope } from '../ScopeOfWork.vue'
import type { AgreementCustomer, AgreementLists } from '../stored'
import type { Term, TermGroup } from '../terms'
import type { PeriodTexts } from './period-texts'
import type { Schedule } from './use-schedule'

/** The result of a save. "stays" means that the page has already said why it does not continue. */
export type Outcome = 'done' | 'stays' | Stop

/** The lifts in scope, and the page to which their own pages lead back. */
interface Scope {
  lift_Dataset: readonly LiftInScope[]
  quotation_id: Id
  name: string
  type: string
  approval_flag: boolean
  approval_process_flag: boolean
}

/** Everything that can differ between the pages of the workbench. */
export interface AmcProfile {
  title: string
  /**
   * "periods", "payment", "visits", "scope" and "terms" are built in. Any other step is a slot of the page.
   */
  steps: readonly FormStep[]
  /** Whether the steps can be opened in any order. */
  opensFreely?: boolean
  /** The step to open first, for a user who returns from the page of a lift. */
  firstStep?: string
  schedule: Schedule
  customer: AgreementCustomer
  lists: AgreementLists
  scope?(): Scope
  /** `note` is shown above the terms, and `withoutAny` while no term is chosen. */
  terms?: { groups: readonly TermGroup[]; chosen: Term[]; note?: string; withoutAny?: string }
  /** Whether everything is read-only. */
  readonly?: boolean
  /** Whether contracts are merged. The lifts then show their accrued and advance amounts. */
  isMerger?: boolean

  /** Labels for the periods, if they differ from `PERIOD_TEXTS`. */
  periodTexts?: PeriodTexts
  /** Whether the dialog for periods shows the price of each lift under its previous contract. */
  previousPrice?: boolean
  /** Returns the day on which the first period of every lift begins, if the user cannot change it. */
  startsOn?(): string | null
  /** The day up to which the length of a period is suggested. */
  endsOn?: string
  /** Returns why the periods cannot be saved, or an empty string. */
  periodFault(lifts: readonly LiftEntry[]): string
  /** Saves the changes made in a dialog. A page that saves everything at the end just returns "done". */
  savePeriods(): Promise<Outcome>
  saveVisits(): Promise<Outcome>

  /** Returns why a step cannot be opened, or an empty string. */
  check(step: string): string
  /** What is saved when the user leaves a step with "Next". */
  forward?: Partial<Record<string, () => Promise<Outcome>>>
  /** A warning that the user must confirm before submitting. */
  warning?: string
  /** Runs when the user presses the button of the last step. */
  submit?(): Promise<Outcome>
  submitText?: string
  /** Whether leaving the page would lose entries. */
  isUnsaved(): boolean
}
