import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { isNotFound } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { answerOr, changeShared, sharedForm } from '@/kit/requests/shared-record'
import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { dayFault } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import { firstFault, readNumber } from '@/kit/values/numbers'
import { isOn } from '@/kit/values/switches'

/** A customer's deposit for a contract: earnest money with the tender, or a security deposit for the term. */
export interface Deposit {
  /** Whether it is a security deposit. If not, it is earnest money. */
  deposit_type_flag: boolean
  tender_fee: string | null
  tender_processing_fee: string | null
  emd_instrument_type_id: Id | null
  emd_instrument_no: string | null
  emd_instrument_date: string | null
  emd_due_date: string | null
  emd_bank_name_id: Id | null
  emd_bank_acc_no: string | null
  emd_amount: string | null
  sd_instrument_type_id: Id | null
  sd_instrument_no: string | null
  sd_instrument_date: string | null
  sd_due_date: string | null
  sd_bank_name_id: Id | null
  sd_bank_acc_no: string | null
  sd_amount: string | null
  sd_extention_date: string | null
}

export type StoredDeposit = Deposit & { id: number; contract_id: number; status: string }

export const emptyDeposit = (): Deposit => ({
  deposit_type_flag: false,
  tender_fee: null,
  tender_processing_fee: null,
  emd_instrument_type_id: null,
  emd_instrument_no: null,
  emd_instrument_date: null,
  emd_due_date: null,
  emd_bank_name_id: null,
  emd_bank_acc_no: null,
  emd_amount: null,
  sd_instrument_type_id: null,
  sd_instrument_no: null,
  sd_instrument_date: null,
  sd_due_date: null,
  sd_bank_name_id: null,
  sd_bank_acc_no: null,
  sd_amount: null,
  sd_extention_date: null,
})

/** Whether anything has been entered besides the kind of deposit. */
export const hasEntries = ({ deposit_type_flag: _, ...entries }: Deposit) =>
  Object.values(entries).some((entry) => !isBlank(entry))

/** Returns why a deposit cannot be saved, or an empty string. */
function depositFault(deposit: Deposit): string {
  const amounts = [
    ['Tender Fee', deposit.tender_fee],
    ['Tender Processing Fee', deposit.tender_processing_fee],
    ['Amount', deposit.emd_amount],
    ['Amount', deposit.sd_amount],
  ] as const
  const fault = firstFault(amounts, { decimals: 2 })
  if (fault) return fault
  if (!readNumber(deposit[deposit.deposit_type_flag ? 'sd_amount' : 'emd_amount']))
    return 'Enter the amount of the deposit.'
  const ends = [
    ['Due Date', deposit.emd_due_date, deposit.emd_instrument_date],
    ['Due Date', deposit.sd_due_date, deposit.sd_instrument_date],
    ['Extension Date', deposit.sd_extention_date, deposit.sd_due_date],
  ]
  const [early] = ends.flatMap(([name, end, start]) => {
    const reason = end && dayFault(end, start)
    return reason ? `${name}: ${reason}` : []
  })
  return early ?? ''
}

export function refuseFaulty(deposit: Deposit) {
  const fault = depositFault(deposit)
  if (fault) throw new FinalError(fault)
}

const AMOUNTS = new Set(['tender_fee', 'tender_processing_fee', 'emd_amount', 'sd_amount'])

/** Returns the fields of a deposit for a form, with amounts as a user would type them: "5000" for 5000.00. */
export function depositForm(stored: Deposit): Deposit {
  const fields = Object.entries(emptyDeposit()).map(([field, empty]) => {
    const value = Reflect.get(stored, field) ?? empty
    return [field, AMOUNTS.has(field) && Number(value) ? String(Number(value)) : value]
  })
  return { ...Object.fromEntries(fields), deposit_type_flag: isOn(stored.deposit_type_flag) }
}

/** Sets the flag for security deposits, which the server may call `deposit_type` when it sends a deposit. */
export const withFlag = (stored: StoredDeposit & { deposit_type?: unknown }): StoredDeposit => ({
  ...stored,
  deposit_type_flag: isOn(stored.deposit_type ?? stored.deposit_type_flag),
})

export async function readDeposit(id: Id): Promise<StoredDeposit> {
  return withFlag((await $api.get(path`/get_deposit_view_data/${id}`)).data.data)
}

/** Whether a deposit has the status and the amounts that were sent. */
const isSaved = (now: StoredDeposit, sent: Partial<StoredDeposit>) =>
  (sent.status ?? now.status) === now.status &&
  [...AMOUNTS].every(
    (field) =>
      !(field in sent) || hundredths(Reflect.get(now, field)) === hundredths(Reflect.get(sent, field)),
  )

/**
 * Saves a deposit. If the server does not know the address for deposits, uses the one that receipts use. That one may
 * only save what is still due, so the deposit is loaded again.
 */
async function writeDeposit(id: Id, deposits: Partial<StoredDeposit>) {
  try {
    await $api.put(path`deposits/${id}`, { deposits })
  } catch (error) {
    if (!isNotFound(error)) throw error
    await $api.put(path`update_deposit_data/${id}`, { deposits })
    const now = await answerOr(undefined, () => readDeposit(id))
    if (now && !isSaved(now, deposits))
      throw new FinalError('The server cannot change deposits, so nothing was saved.')
  }
}

export type DepositDecision = 'Deposit Approved' | 'Deposit Rejected'

export const UNDECIDED = 'Deposit Created'
const DECIDED = 'This deposit has already been decided on.'

/** Opens a saved deposit in a form. It can be changed until someone has decided on it. */
export function sharedDeposit(id: Id, opened?: StoredDeposit) {
  const { open, change } = sharedForm<StoredDeposit, Deposit>(
    {
      read: () => readDeposit(id),
      formOf: depositForm,
      obstacle: ({ status }) => status !== UNDECIDED && DECIDED,
    },
    opened,
  )
  return {
    open,
    async change(form: Deposit) {
      refuseFaulty(form)
      await change(depositForm(form), async (deposits) => {
        refuseFaulty(deposits)
        await writeDeposit(id, deposits)
      })
    },
  }
}

/** Returns the amount of a deposit, which depends on its kind (as in `depositRow`). */
export const amountOf = ({ deposit_type_flag, emd_amount, sd_amount }: Deposit) =>
  deposit_type_flag ? sd_amount : emd_amount

/**
 * Saves a decision on a deposit, if its amount is still the one that the user has seen. Repeating a decision
 * that was already saved is not an error.
 */
export const decideOnDeposit = (id: Id, status: DepositDecision, amount: string | number | null) =>
  changeShared({
    held: { status: UNDECIDED, amount },
    async look() {
      const now = await readDeposit(id)
      return { status: now.status, amount: amountOf(now) }
    },
    obstacle: (now) =>
      (![UNDECIDED, status].includes(now.status) && DECIDED) ||
      (hundredths(now.amount) !== hundredths(amount) &&
        `The amount is now ${fixtwo_Values_amt(now.amount)}. Check it before you decide.`),
    write: async (now) => {
      const deposits = { status, updated_by: session.number('USER_ID') }
      if (now.status !== status) await writeDeposit(id, deposits)
    },
  })
