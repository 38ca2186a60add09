import type { FormStep } from '@/kit/forms/FormSteps.vue'
import type { Stop } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import type { LiftEntry } from '../lift-entry'
import type { LiftInScope } from '../ScopeOfWork.vue'
import type { AgreementCustomer, AgreementLists } from '../stored'
import type { TermGroup } from '../stored'
import type { Term } from '../terms'
import type { PeriodTexts } from './period-texts'
import type { Schedule } from './use-schedule'

/** What has become of a press: "stays" when the page has said itself why it does not go on. */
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

/** All in which a page of the workbench differs from the others. */
export interface AmcProfile {
  title: string
  /** "periods", "payment", "visits", "scope" and "terms" are there already; any other is a slot of the page. */
  steps: readonly FormStep[]
  /** Each step can be opened at any time. */
  opensFreely?: boolean
  /** Opened in place of the first one, for whoever comes back from a lift. */
  firstStep?: string
  schedule: Schedule
  customer: AgreementCustomer
  lists: AgreementLists
  scope?(): Scope
  /** What is said when no term is chosen stands in `withoutAny`. */
  terms?: { groups: readonly TermGroup[]; chosen: Term[]; withoutAny?: string }
  /** Everything can only be read. */
  readonly?: boolean
  /** The lifts tell what they bring in. */
  isMerger?: boolean

  /** What the periods are called, where that is not as usual. */
  periodTexts?: PeriodTexts
  /** The periods show what the lifts cost under their last contract. */
  previousPrice?: boolean
  /** The day on which all lifts begin, where nobody can move it. */
  startsOn?(): string | null
  /** The day up to which the length of a period is proposed. */
  endsOn?: string
  /** Why the periods cannot be saved as they were typed; empty when they can. */
  periodFault(lifts: readonly LiftEntry[]): string
  /** Store what the dialogs have changed. A page that writes everything at its end only says that it is done. */
  savePeriods(): Promise<Outcome>
  saveVisits(): Promise<Outcome>

  /** Why a step cannot be opened; empty when it can. */
  check(step: string): string
  /** What is written before the button "Next" of a step leads on. */
  forward?: Partial<Record<string, () => Promise<Outcome>>>
  /** What the user has to agree to before the button of the last step does anything. */
  warning?: string
  /** What the button of the last step does. */
  submit?(): Promise<Outcome>
  submitText?: string
  /** Whether the user would lose something by leaving. */
  isUnsaved(): boolean
}
