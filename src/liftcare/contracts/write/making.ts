import { reactive } from 'vue'
import type { ApprovalLevel } from '@/frame/approvals/rows'
import { $api } from '@/frame/http'
import { session } from '@/frame/session'
import { repeatable, type Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import type { TermGroup } from '../../schedules/stored'
import type { Term } from '../../schedules/terms'
import { endFault } from '../../schedules/workbench/checks'
import type { AmcProfile } from '../../schedules/workbench/profile'
import type { Schedule } from '../../schedules/workbench/use-schedule'
import { written } from '../../schedules/workbench/written'
import type { contractSets } from './contract-sets'
import { submission } from './into-force'

interface Made {
  schedule: Schedule
  sets: ReturnType<typeof contractSets>
  id(): number
  /** Stores the contract itself, with all that has to happen before it gets its rows. */
  begin: readonly Step[]
  levels: ApprovalLevel[]
  /** The terms on offer, or those that the contract has anyway. */
  groups: readonly TermGroup[]
  chosen?: Term[]
  /** Why it cannot be submitted. */
  obstacle?: Step
  owe(): unknown
}

/** What all pages have in common that make a contract: it is stored as its author goes from step to step. */
export function contractMaking({
  schedule,
  sets,
  id,
  begin,
  levels,
  groups,
  chosen = [],
  obstacle,
  owe,
}: Made) {
  const terms = reactive({ groups, chosen })
  const lifts = () => schedule.lifts

  const head: Step = {
    failure: 'The contract is not submitted.',
    sends: () => terms.chosen.map((term) => term.id),
    run: (terms_and_condition_ids) =>
      $api.put(path`contract_details/${id()}`, {
        contract_details: {
          entity_id: session.number('ENTITY_ID'),
          status: levels.length ? 'Contract Generated' : 'Contract Approved',
          terms_and_condition_ids,
          updated_by: session.number('USER_ID'),
        },
      }),
  }
  const presses = {
    periods: repeatable([...begin, sets.periods.write, ...sets.visits.write]),
    visits: repeatable(sets.visits.write),
    payment: repeatable([...begin, ...sets.payment.write]),
    submit: repeatable([
      ...(obstacle ? [obstacle] : []),
      // What an earlier press could not store, or what has changed since.
      ...[...begin, sets.periods.writeIfDue, ...sets.visits.writeIfDue, ...sets.payment.writeIfDue],
      ...[head, ...submission({ id, levels, lifts, owe })],
    ]),
  }

  return {
    ...{ schedule, terms },
    savePeriods: () => written(presses.periods, 'AMC saved successfully'),
    saveVisits: () => written(presses.visits, 'Visit Schedule saved successfully'),
    savePayment: () => written(presses.payment, 'Payment Details saved successfully'),
    check: () => endFault(schedule.lifts),
    submit: () => written(presses.submit),
    isUnsaved: () => sets.isUnsaved() || terms.chosen.length > chosen.length,
  } satisfies Partial<AmcProfile> & { savePayment: unknown }
}
