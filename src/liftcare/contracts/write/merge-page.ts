/*
 * Builds the page that creates a contract for more lifts of a customer and makes it end with a
 * contract already in force. The customer's running contracts are listed first; the chosen one
 * then supplies the last day and the terms, while the start data supply the customer, the lifts
 * and the contract to store. Both feed one schedule, which the profile shows and the saves write.
 * The steps themselves store nothing through `savePeriods` or `saveVisits`.
 */
import { shownDate, today } from '@/kit/values/dates'
import { readListed } from '../../lists/scoped-list'
import type { LiftEntry } from '../../schedules/lift-entry'
import { termsIn, withTerms } from '../../schedules/terms'
import { periodFault } from '../../schedules/workbench/checks'
import type { AmcProfile } from '../../schedules/workbench/profile'
import { contractApproved, type ListedContract } from '../list/contract-lists'
import { readStoredContract } from '../stored-contract'
import { NoContractError, type ContractPage } from './contract-page'
import { newSchedule, readCreateStart } from './create-start'
import { draftSaves } from './draft-saves'
import { paymentFault } from './faults'
import { writeOutstanding } from './outstanding'

/** A contract in force whose last day a new contract can share. */
export type RunningContract = Pick<ListedContract, 'id' | 'contract_no'>

export async function readRunningContracts(customer_id: number): Promise<RunningContract[]> {
  // The status is checked again here, so an entry of the list with another status is not offered.
  const contracts = await readListed(contractApproved(), { customername_id: [customer_id] })
  return contracts.filter(({ status }) => status === 'Contract Approved')
}

async function readRunning({ id, contract_no }: RunningContract) {
  const { terms, payment_schedule } = await readStoredContract(id)
  // Cuts the end to its day, because it is compared as text with today below and with the last day
  // of each lift later.
  const end = payment_schedule?.payment_end_date?.slice(0, 10)
  if (!end) throw new Error('A running contract without an end')
  // A contract that ends today can still be joined. One that ended on 2026-03-31 is refused from
  // 2026-04-01 on, with a message for the user, unlike the missing end above.
  if (end < today())
    throw new NoContractError(
      `${contract_no} ended on ${shownDate(end)}. Go back to create a separate contract.`,
    )
  return { end, groups: withTerms(terms ?? []) }
}

/**
 * Loads the page that creates a contract for additional lifts. It ends on the same day as another contract of
 * the customer, so that both can later be renewed or merged. The other contract stays as it is.
 */
export async function loadMergePage(
  customerId: number,
  liftIds: readonly number[],
  running: RunningContract,
): Promise<ContractPage> {
  const [start, { end, groups }] = await Promise.all([
    readCreateStart(customerId, liftIds),
    readRunning(running),
  ])
  const { customer, lists, levels, contract, begin, kindOf } = start
  // The lifts are copied with their status before the schedule is made, so that the schedule holds
  // it too. A lift without a known kind shows "-".
  const lifts = start.lifts.map((lift) => ({ ...lift, lift_status: kindOf(lift)?.status ?? '-' }))
  const { schedule, agreement, sets } = newSchedule(
    { ...start, lifts },
    { keepsFirstDay: { Monthly: 'lift', Quarterly: 'none', 'Half Yearly': 'lift', Annual: 'lift' } },
  )

  const typed = periodFault('Please select Amc date / Renewal Type for all lifts')
  // Missing entries are reported first. Only then must each lift end on exactly the same day as
  // the running contract; a single lift that ends a day earlier is enough for the message.
  const fault = (lifts: readonly LiftEntry[]) =>
    typed(lifts) ||
    (lifts.every(({ total_end_date: day }) => day === end)
      ? ''
      : `The lifts must end with ${running.contract_no}, on ${shownDate(end)}`)

  const saves = draftSaves({
    schedule,
    sets,
    levels,
    groups,
    id: contract.id,
    begin,
    claimed: liftIds,
    chosen: termsIn(groups),
    fault: () => fault(schedule.lifts) || paymentFault(customer, agreement, schedule),
    owe: () => writeOutstanding(contract.id(), schedule.lifts),
  })

  // Stands in for a save that has nothing to do. It is set after `saves` is spread into the
  // profile, because the later of two members with the same name wins.
  const done = async () => 'done' as const
  const profile: AmcProfile = {
    title: 'Merge Contract',
    periodTexts: {
      section: 'Lift Details',
      edit: 'Edit AMC',
      dialog: 'AMC Period Addition',
      common: 'Add AMC Period',
      reset: 'reset',
      copy: 'Copy To all',
      lifts: 'AMC Period Details',
    },
    customer,
    lists,
    ...saves,
    steps: [
      { value: 'periods', title: 'AMC Details' },
      { value: 'payment', title: 'Payment Details' },
    ],
    opensFreely: true,
    endsOn: end,
    periodFault: fault,
    check: () => '',
    // Everything is saved at the end.
    savePeriods: done,
    saveVisits: done,
    forward: {},
    submitText: 'Save',
  }
  return { profile, agreement }
}
