import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { fewNames } from '@/kit/requests/partly-saved'
import { shownDate, today } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import { isBlank, sameId } from '@/kit/values/ids'
import { addDays } from '../../schedules/days'
import { numberOf } from '../../schedules/figures'
import type { ConsolidatedInstalment, LiftEntry, Typed } from '../../schedules/lift-entry'
import { liftsUnder } from '../../contracts/lifts-under'
import { readStoredContract } from '../../contracts/stored-contract'
import { amcStatus } from '../../lifts/amc-status'
import { readPolicyVisits } from '../../schedules/stored'
import type { LiftPolicy } from '../../schedules/visits'
import type { LiftSummary } from '../write/quoted-lifts'

interface ContractData extends LiftSummary {
  customer_id: number
  contract_id: number | null
  contract_no: string | null
  amc_start_date: string | null
  amc_end_date: string | null
  /** The price of the lift under its contract, without and with tax. */
  basic_value: Typed
  total_value: Typed
  /** The amounts scheduled and still outstanding up to the day for which the data was loaded. */
  schedule_till: Typed
  outstanding_till: Typed
  payment_frequency: string | null
  payment_term: string | null
  year_type: string | null
  tax: string | null
  payment_detail: Omit<ConsolidatedInstalment, 'sno'>[] | null
  per_month: Typed
  last_per_month: Typed
}

interface Stored extends Omit<ContractData, 'outstanding_till'> {
  lift_status: string | null
  /** Empty if the lift owes nothing. */
  outstanding_till?: { new_outstanding: Typed }[] | null
}

/** A lift with the data of its current contract. */
export interface ContractLift extends ContractData {
  /** The status of the lift or of its contract, such as "DFR" (due for renewal) or "Expiry". */
  lift_status: string
}

export interface ContractLifts {
  lifts: ContractLift[]
  policies: LiftPolicy[]
}

/** How many days before its end a contract is due for renewal. The list of lifts uses a longer time. */
const RENEWAL_DAYS = 60

/** Loads the contract data of lifts as of a given day, or of today. */
export async function readRunningLifts(lift_ids: readonly number[], start: string | null) {
  const params = { lift_ids, today_date: start ?? 'today_date' }
  return listOf<Stored>(await $api.get('/getLiftData/for_merge', { params })).map((lift) => ({
    ...lift,
    lift_status: amcStatus(lift.lift_status, lift.amc_end_date, today(), RENEWAL_DAYS),
    schedule_till: numberOf(lift.schedule_till),
    outstanding_till: numberOf(lift.outstanding_till?.[0]?.new_outstanding),
  }))
}

/** Loads the contract data of lifts, and the visits that their policies include. */
export async function readContractLifts(
  lift_ids: readonly number[],
  start: string | null,
): Promise<ContractLifts> {
  const [lifts, policies] = await Promise.all([readRunningLifts(lift_ids, start), readPolicyVisits(lift_ids)])
  return { lifts, policies }
}

/**
 * Finds lifts that would never be billed again, because their contract ends but the quotation does not
 * include them. They stop the quotation. If all chosen lifts of that contract change their customer, there is
 * only a warning.
 */
export async function readLeftBehind(lifts: readonly ContractLift[]) {
  const contracts = groupByFirst(
    lifts.filter(({ contract_id }) => contract_id),
    ({ contract_id }) => contract_id,
  )
  const left = await Promise.all(
    contracts.map(async (chosen) => {
      const { contract_id, contract_no } = chosen[0]!
      const mayLeave = chosen.every(({ lift_status }) => lift_status === 'Change Customer')
      const name = (codes: string) => ({ mayLeave, text: `${codes} of ${contract_no}`, ids: [] as number[] })
      try {
        const contract = await readStoredContract(contract_id!)
        // A contract that is no longer in force cannot end.
        if (mayLeave && contract.data.status !== 'Contract Approved') return []
        const others = (await liftsUnder(contract)).filter(
          (lift) => !lifts.some(({ id }) => sameId(id, lift.id)),
        )
        if (!others.length) return []
        const codes = others.map(({ lift_code }) => lift_code).join(', ')
        return { ...name(codes), ids: others.map(({ id }) => Number(id)) }
      } catch (error) {
        if (!mayLeave) throw error
        return name('all other lifts')
      }
    }),
  )
  const named = (mayLeave: boolean) =>
    left
      .flat()
      .flatMap((one) => (one.mayLeave === mayLeave ? one.text : []))
      .join('; ')
  const [missing, ending] = [named(false), named(true)]
  return {
    missingIds: left.flat().flatMap(({ mayLeave, ids }) => (mayLeave ? [] : ids)),
    missing: missing && `Please select all lifts based on Contract. Not selected: ${missing}`,
    warning:
      ending &&
      `Not in this quotation: ${ending}. Their contract will end anyway, and nothing more will be billed for them.`,
  }
}

/** Returns the day after the last contract ends. */
export function dayAfter(lifts: readonly ContractLift[]): string | null {
  const ends = lifts.flatMap(({ amc_end_date: end }) => end?.slice(0, 10) ?? []).sort()
  return ends.length ? addDays(ends.at(-1)!, 1) : null
}

/**
 * Names the lifts that would be under two contracts for some time, or under none, if their new one started on
 * `day`. Those whose contract was cancelled are left out.
 */
export function startWarnings(lifts: readonly ContractLift[], day: string): string[] {
  const texts = lifts.map(({ amc_end_date, lift_status }) => {
    const end = amc_end_date?.slice(0, 10)
    if (!end || lift_status === 'Cancelled' || lift_status === 'Change Customer') return ''
    if (day <= end) return `Under two contracts until ${shownDate(end)}`
    const next = addDays(end, 1)
    return day > next ? `Without a contract from ${shownDate(next)}` : ''
  })
  return [...new Set(texts)].filter(Boolean).map((text) => {
    const codes = lifts.flatMap(({ lift_code }, place) => (texts[place] === text ? (lift_code ?? []) : []))
    return `${text}: ${fewNames(codes)}`
  })
}

/** What a lift brings in from its contract: an accrued amount, or one paid in advance. */
export type BroughtIn = Pick<LiftEntry, 'accured' | 'inadvance'>

const BRINGS_NOTHING = new Set(['Cancelled', 'Change Customer', 'Expiry'])
export const bringsIn = ({ lift_status }: Pick<ContractLift, 'lift_status'>) =>
  !BRINGS_NOTHING.has(lift_status)

export const amountOf = ({ payment_term }: Pick<ContractLift, 'payment_term'>): keyof BroughtIn =>
  payment_term === 'After Completion' ? 'accured' : 'inadvance'

/** Whether the user still has to enter what a lift brings in. */
export function isOpen(lift: ContractLift, entries: readonly LiftEntry[]): boolean {
  const entry = entries.find(({ lift_id }) => sameId(lift_id, lift.id))
  return bringsIn(lift) && isBlank(entry?.[amountOf(lift)])
}
