import { OvertakenError } from '../../schedules/records/overtaken'
import type { AmcProfile } from '../../schedules/workbench/profile'
import type { Agreement } from './contract-sets'
import type { DepositEntry } from './deposit-entry'

/** Everything that a page needs on which a contract is written. */
export interface ContractPage {
  profile: AmcProfile
  agreement: Agreement
  deposit?: DepositEntry
}

/** Why no contract can be written. The page says so in place of its steps, also once it is read anew. */
export class NoContractError extends OvertakenError {
  constructor(
    message: string,
    /** What the user has begun instead, and can go on with. */
    readonly draft?: number,
  ) {
    super(message)
  }
}
