import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { createOnce } from '@/kit/requests/create-once'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { isBlank } from '@/kit/values/ids'
import { readNumber } from '@/kit/values/numbers'
import { isOn } from '@/kit/values/switches'
import { readStoredContract } from '../stored-contract'
import {
  amountOf,
  emptyDeposit,
  refuseFaulty,
  sharedDeposit,
  UNDECIDED,
  type Deposit,
  type StoredDeposit,
} from './deposit'

const isSecurity = ({ deposit_type_flag }: Deposit) => isOn(deposit_type_flag)
const isRejected = ({ status }: StoredDeposit) => status === 'Deposit Rejected'

/** Returns a deposit without the entries for the other kind, which is saved separately. */
export function partOf(deposit: Deposit, security: boolean): Deposit {
  const isOwn = (field: string) => field.startsWith('sd_') === security
  const own = Object.entries(deposit).filter(([field]) => isOwn(field))
  return { ...emptyDeposit(), ...Object.fromEntries(own), deposit_type_flag: security }
}

/**
 * Returns a function that saves the deposit of a contract. It changes a deposit of the same kind that this
 * page has opened or saved before. If there is also one of the other kind, each keeps only its own amounts,
 * so that no money counts twice.
 */
export function depositWriter(contract: () => number, stored?: StoredDeposit) {
  /** The kinds of deposit that this page has opened or saved. */
  const own = reactive(new Set(stored ? [isSecurity(stored)] : []))
  const readAll = async () => (await readStoredContract(contract())).deposits

  /**
   * Throws if the contract has a deposit that this page has neither opened nor saved. A rejected one does not
   * count, and can be replaced even if there is a deposit of the other kind.
   */
  async function needNoOther(security: boolean) {
    const there = await refreshed<StoredDeposit[]>([], readAll)
    const replaces = there.some((one) => isRejected(one) && isSecurity(one) === security)
    const others = there.filter((one) => !isRejected(one) && !own.has(isSecurity(one)))
    if (others.some((one) => !replaces || isSecurity(one) === security))
      throw new FinalError('This contract already has a deposit. Open it from the list of deposits.')
  }

  function writer(security: boolean, opened?: StoredDeposit) {
    if (opened) return sharedDeposit(opened.id, opened).change
    let first: Deposit
    let shared: ReturnType<typeof sharedDeposit> | undefined
    const create = createOnce({
      find: async () => (await readAll()).filter((one) => isSecurity(one) === security && !isRejected(one)),
      // There was no other deposit before.
      known: () => [],
      async create(deposit: Deposit) {
        first = deposit
        const deposits = { ...deposit, contract_id: contract(), status: UNDECIDED }
        await $api.post('/deposits', { deposits })
      },
      change({ id }, deposit) {
        shared ??= sharedDeposit(id, { ...first, id: Number(id), contract_id: contract(), status: UNDECIDED })
        return shared.change(deposit)
      },
    })
    return async (deposit: Deposit) => {
      if (!create.tried()) await needNoOther(security)
      await create(deposit)
    }
  }
  const writers = new Map(
    [false, true].map((security) => [
      security,
      writer(security, stored && isSecurity(stored) === security ? stored : undefined),
    ]),
  )

  /** Whether an older security deposit includes earnest money, which is then saved separately. */
  const isMixed = Boolean(stored && isSecurity(stored) && readNumber(stored.emd_amount))

  /**
   * Whether the user has corrected the kind of the page's only deposit. Earnest money is only replaced if its
   * amount was removed. Otherwise, the security deposit is a second one.
   */
  function isTurned(entered: Deposit) {
    const security = isSecurity(entered)
    if (own.has(security) || !own.has(!security)) return false
    return security ? isBlank(entered.emd_amount) : !isMixed
  }

  let isTurning = false
  /** Changes the saved deposit into the other kind, so that the contract does not get a second one. */
  async function turn(deposit: Deposit) {
    const security = isSecurity(deposit)
    refuseFaulty(deposit)
    // After a lost response, the deposit may already be of the new kind, and would count as another one.
    if (!isTurning) await needNoOther(security)
    isTurning = true
    const change = writers.get(!security)!
    await change(deposit)
    isTurning = false
    writers.set(security, change).set(!security, writer(!security))
    own.add(security).delete(!security)
  }

  async function write(entered: Deposit): Promise<void> {
    const security = isSecurity(entered)
    if (isTurned(entered)) return turn(partOf(entered, security))
    // The fields for a security deposit are hidden while earnest money is entered, but keep their values.
    const deposit = security || own.has(true) ? entered : partOf(entered, false)
    refuseFaulty(deposit)
    // Earnest money that is saved with a security deposit could never be received.
    const hasOther = own.has(!security) || (security && Boolean(readNumber(deposit.emd_amount)))
    const parts = [false, true]
      .map((kind) => partOf(deposit, kind))
      .filter((part) => isSecurity(part) === security || !isBlank(amountOf(part)))
    // Earnest money comes first: an older security deposit may include it, and must keep it if this fails.
    for (const part of hasOther ? parts : [deposit]) {
      await writers.get(isSecurity(part))!(part)
      own.add(isSecurity(part))
    }
  }

  return Object.assign(write, { isTurned })
}
