/*
 * Prepares a contract for lifts that join the end date of a running contract of their customer.
 * The running contract is read for its last day and terms, next to the data for the new one, and
 * nothing in it is changed. `contractMaking` supplies the saves, of which the profile keeps the
 * final submission and replaces those of the single steps. That submission therefore has to write
 * the contract, periods, visits and payments together.
 */
import { $api } from '@/frame/http'
import { listOf } from '@/kit/requests/list-of'
import { shownDate } from '@/kit/values/dates'
import type { LiftEntry } from '../../schedules/lift-entry'
import type { StoredAgreement } from '../../schedules/stored'
import { termsIn } from '../../schedules/terms'
import { periodFault } from '../../schedules/workbench/checks'
import type { AmcProfile } from '../../schedules/workbench/profile'
import type { ContractPage } from './contract-page'
import { newSchedule, readNewContract } from './creation'
import { paymentFault } from './faults'
import { contractMaking } from './making'
import { writeOutstanding } from './outstanding'

/** A contract that runs already, which lifts can join. */
export interface RunningContract {
  id: number
  contract_no: string
  status: string
}

export async function readRunningContracts(customer_id: number): Promise<RunningContract[]> {
  const params = { active: true, customername_id: [customer_id], is_off_set: 'false' }
  const contracts = listOf<RunningContract>(await $api.get('/get_approved_contract', { params }))
  // Keeps only contracts in force, whatever other statuses the answer contains.
  return contracts.filter(({ status }) => status === 'Contract Approved')
}

async function readRunning({ id }: RunningContract) {
  const params = { contract_detail_id: id, version: 0, view_screen: true }
  const { terms, payment_schedule } = (
    await $api.get<StoredAgreement<unknown>>('/contract_details_edit', { params })
  ).data
  // Reduces the end to its day, such as "2027-03-31", so that it can be compared as text with the
  // last day of each lift. Without an end there is nothing to share, so loading fails.
  const end = payment_schedule?.payment_end_date?.slice(0, 10)
  if (!end) throw new Error('A running contract without an end')
  return { end, groups: terms ?? [] }
}

/**
 * A contract for lifts without one, which ends with another of their customer: then both can be renewed or merged as one.
 * The running contract stays as it is.
 */
export async function contractToMerge(
  customerId: number,
  liftIds: readonly number[],
  running: RunningContract,
): Promise<ContractPage> {
  // Neither request needs the other's answer, so they run together. If one fails, no page is made.
  const [start, { end, groups }] = await Promise.all([
    readNewContract(customerId, liftIds),
    readRunning(running),
  ])
  const { customer, lists, levels, contract, begin } = start
  const { schedule, agreement, sets } = newSchedule(start, {
    keepsFirstDay: { Monthly: 'lift', Quarterly: 'none', 'Half Yearly': 'lift', Annual: 'lift' },
  })

  const typed = periodFault('Please select Amc date / Renewal Type for all lifts')
  // Asks for missing entries first, then compares the days. If the running contract ends on
  // 2027-03-31, a lift ending on 2027-03-30 gets the message with the contract's number.
  const fault = (lifts: readonly LiftEntry[]) =>
    typed(lifts) ||
    (lifts.every(({ total_end_date: day }) => day === end)
      ? ''
      : `The lifts must end with ${running.contract_no}, on ${shownDate(end)}`)

  // `savePayment` is left out of the profile, since `submit` also writes the payments that are
  // due. The terms of the running contract are passed as already chosen, so they do not count as
  // an unsaved change until the user adds another.
  const { savePayment: _, ...making } = contractMaking({
    ...{ schedule, sets, levels, groups, id: contract.id, begin },
    chosen: termsIn(groups),
    fault: () => fault(schedule.lifts) || paymentFault(customer, agreement, schedule),
    owe: () => writeOutstanding(contract.id(), schedule.lifts),
  })

  // Lets the user move on without a request. It has to come after `making` in the profile, or the
  // saves from there would store each step.
  const done = async () => 'done' as const
  const profile: AmcProfile = {
    ...{ title: 'Merge Contract', customer, lists, ...making },
    steps: [
      { value: 'periods', title: 'AMC Details' },
      { value: 'payment', title: 'Payment Details' },
    ],
    ...{ opensFreely: true, endsOn: end, periodFault: fault, check: () => '' },
    // Everything is written at the end.
    ...{ savePeriods: done, saveVisits: done, submitText: 'Save' },
  }
  return { profile, agreement }
}
