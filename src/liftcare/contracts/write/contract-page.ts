import { TellingError } from '@/kit/requests/save-failure'
import type { AmcProfile } from '../../schedules/workbench/profile'
import type { Agreement } from './contract-sets'
import type { DepositEntry } from './deposit-entry'

/** Everything that a page needs on which a contract is written. */
export interface ContractPage {
  profile: AmcProfile
  agreement: Agreement
  deposit?: DepositEntry
}

/** Why no contract can be written; the page says so in place of its steps. */
export class NoContractError extends TellingError {
  constructor(
    message: string,
    /** What the user has begun instead, and can go on with. */
    readonly draft?: number,
  ) {
    super(message)
  }
}
