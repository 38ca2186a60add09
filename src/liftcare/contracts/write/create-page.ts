/*
 * Builds the state for entering a new contract: the schedule, the agreement fields, a deposit and
 * the functions that save them. The start data and the term groups load in parallel, then
 * newSchedule derives the row sets that draftSaves writes. The steps in begin create the contract
 * during a save, not during loading, so its id is passed on as a function.
 */
import { eachPeriodKeepsFirstDay } from '../../schedules/payments'
import { readTermGroups } from '../../schedules/terms'
import { periodFault } from '../../schedules/workbench/checks'
import type { AmcProfile } from '../../schedules/workbench/profile'
import { scopeIn, STEPS } from '../../schedules/workbench/steps'
import { newSchedule, readCreateStart } from './create-start'
import { depositEntry } from './deposit-entry'
import { draftSaves } from './draft-saves'
import { paymentFault } from './faults'
import { monthsPaid } from './months-paid'
import { writeOutstanding } from './outstanding'

/** Loads the page for a new contract for lifts of one customer. It is saved step by step. */
export async function loadCreatePage(customerId: number, liftIds: readonly number[]) {
  const [start, groups] = await Promise.all([
    readCreateStart(customerId, liftIds),
    readTermGroups('Contract'),
  ])
  const { customer, lists, levels, contract, begin } = start
  const { schedule, agreement, sets } = newSchedule(start, {
    keepsFirstDay: eachPeriodKeepsFirstDay,
    monthsOf: monthsPaid,
  })
  const saves = draftSaves({
    schedule,
    sets,
    levels,
    groups,
    id: contract.id,
    begin,
    claimed: liftIds,
    // This is a function because agreement and schedule change while the user types. The payment
    // save and the submission each ask it afresh.
    fault: () => paymentFault(customer, agreement, schedule),
    owe: () => writeOutstanding(contract.id(), schedule.lifts),
  })

  const deposit = depositEntry(contract.id)

  const profile: AmcProfile = {
    title: 'Add Contract',
    steps: STEPS,
    customer,
    lists,
    ...saves,
    submit: deposit.before(saves.submit),
    // Must stay below the spread, because it replaces the isUnsaved from saves, which knows
    // nothing of the deposit.
    isUnsaved: () => saves.isUnsaved() || deposit.isUnsaved(),
    scope: scopeIn('Contract')(schedule.lifts, () => ({ id: contract.id(), decides: false, isSent: false })),
    periodFault: periodFault('Please select Amc date/ Renewal Type for all lifts'),
  }
  return { profile, agreement, deposit, id: contract.id }
}
