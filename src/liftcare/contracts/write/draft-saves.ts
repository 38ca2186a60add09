import { reactive } from 'vue'
import { ownEntity, type OfEntity } from '@/approvals/own-entity'
import type { ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { formErrors } from '@/kit/messages/toast'
import { repeatable, type Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import type { Term, TermGroup } from '../../schedules/terms'
import { whileDraft } from '../../schedules/records/overtaken'
import { endFault } from '../../schedules/workbench/checks'
import type { AmcProfile, Outcome } from '../../schedules/workbench/profile'
import type { Schedule } from '../../schedules/workbench/use-schedule'
import { written } from '../../schedules/workbench/written'
import { readContractRecord } from '../stored-contract'
import { claimLifts } from './claim-lifts'
import type { contractSets } from './contract-sets'
import { submission } from './into-force'

interface Draft {
  schedule: Schedule
  sets: ReturnType<typeof contractSets>
  id(): number
  /**
   * The quotation from which the contract is made, if there is one. The contract belongs to the same entity.
   */
  source?: OfEntity
  /** The steps that create the contract, which run before its rows are saved. */
  begin: readonly Step[]
  /**
   * The lifts to reserve with the submission. Left out if the contract has a quotation, which has done so.
   */
  claimed?: readonly number[]
  levels: ApprovalLevel[]
  /** The terms to choose from, and those chosen at first. */
  groups: readonly TermGroup[]
  chosen?: Term[]
  /** Shown above the terms. */
  note?: string
  /** Returns why the contract cannot be submitted yet, or an empty string. */
  fault(): string
  owe(): Promise<unknown>
  /** The message after the submission. */
  submitted?: string
}

/** Returns the functions that save a new contract step by step, as a draft, until it is submitted. */
export function draftSaves({
  schedule,
  sets,
  id,
  source = {},
  begin,
  claimed,
  levels,
  groups,
  chosen = [],
  note,
  fault,
  owe,
  submitted,
}: Draft) {
  const terms = reactive({ groups, chosen, note })
  const lifts = () => schedule.lifts

  const draft = whileDraft(id, readContractRecord)
  const head: Step = {
    failure: 'The contract was not submitted.',
    sends: () => terms.chosen.map((term) => term.id),
    run(terms_and_condition_ids) {
      draft.submitted()
      return $api.put(path`contract_details/${id()}`, {
        contract_details: {
          entity_id: session.number('ENTITY_ID'),
          ...ownEntity(source),
          status: levels.length ? 'Contract Generated' : 'Contract Approved',
          terms_and_condition_ids,
          updated_by: session.number('USER_ID'),
        },
      })
    },
  }
  const start = [draft, ...begin]

  const errors = formErrors()
  const complete: Step = {
    failure: 'Nothing was submitted.',
    sends: fault,
    run(missing) {
      errors.takeBack()
      if (missing) throw new FinalError(`${missing}.`)
    },
  }
  const presses = {
    periods: repeatable([...start, sets.periods.write, ...sets.visits.write]),
    visits: repeatable([draft, ...sets.visits.write]),
    payment: repeatable([...start, ...sets.payment.write]),
    submit: repeatable([
      complete,
      // These save what an earlier attempt could not, and what has changed since.
      ...start,
      sets.periods.writeIfDue,
      ...sets.visits.writeIfDue,
      ...sets.payment.writeIfDue,
      ...(claimed ? claimLifts(id, claimed, sets.periods.write) : []),
      head,
      ...submission({ id, levels, lifts, owe }),
    ]),
  }

  async function savePayment(): Promise<Outcome> {
    errors.takeBack()
    if (!fault()) return written(presses.payment, 'Payment Details saved successfully')
    // The user can continue with the visits. This only has to be corrected before the submission.
    errors.tell(fault())
    return 'done'
  }

  return {
    schedule,
    terms,
    savePeriods: () => written(presses.periods, 'AMC saved successfully'),
    saveVisits: () => written(presses.visits, 'Visit Schedule saved successfully'),
    check: () => endFault(schedule.lifts),
    forward: { payment: savePayment },
    submit: () => written(presses.submit, submitted),
    isUnsaved: () => sets.isUnsaved() || fingerprint(terms.chosen) !== fingerprint(chosen),
  } satisfies Partial<AmcProfile>
}
