import { $api } from '@/frame/requests/http'
import { fingerprint } from '@/kit/forms/unsaved'
import { createOnce } from '@/kit/requests/create-once'
import { hundredths } from '@/kit/values/money'
import { readStoredContract } from '../stored-contract'
import { changeDeposit, refuseFaulty, UNDECIDED, type Deposit, type StoredDeposit } from './deposit'

/** Tells deposits of one kind apart. */
const paperOf = ({ emd_instrument_no, emd_amount, sd_instrument_no, sd_amount }: Deposit) =>
  fingerprint([emd_instrument_no, hundredths(emd_amount), sd_instrument_no, hundredths(sd_amount)])

/** Stores the deposit of a contract. What was stored of the same kind before is changed. */
export function depositWriter(contract: () => number, stored?: StoredDeposit) {
  const ofKind = (isSecurity: boolean) => (one: Deposit) => Boolean(one.deposit_type_flag) === isSecurity

  function writer(isSecurity: boolean) {
    if (stored && ofKind(isSecurity)(stored)) return (deposit: Deposit) => changeDeposit(stored.id, deposit)
    return createOnce({
      find: async (sent: Deposit) =>
        (await readStoredContract(contract())).deposits
          .filter(ofKind(isSecurity))
          .filter((one) => paperOf(one) === paperOf(sent)),
      // Nobody leaves the same paper twice.
      known: () => [],
      async create(deposit) {
        const deposits = { ...deposit, contract_id: contract(), status: UNDECIDED }
        await $api.post('/deposits', { deposits })
      },
      change: ({ id }, deposit) => changeDeposit(id, deposit),
    })
  }
  const [earnest, security] = [writer(false), writer(true)]
  return async (deposit: Deposit): Promise<void> => {
    refuseFaulty(deposit)
    await (deposit.deposit_type_flag ? security : earnest)(deposit)
  }
}
